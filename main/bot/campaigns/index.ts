export { registration } from './registration/index.ts'
export { startCampaigns } from './run.ts'
