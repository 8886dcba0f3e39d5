export { confirm } from './requests.ts'
export { SystemDialogs } from './SystemDialogs.tsx'
