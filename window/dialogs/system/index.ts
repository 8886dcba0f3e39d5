export { confirm, useRequests } from './requests.ts'
export { SystemDialogs } from './SystemDialogs.tsx'
