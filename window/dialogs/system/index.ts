export { confirm, suggest, useRequests } from './requests.ts'
export { SystemDialogs } from './SystemDialogs.tsx'
