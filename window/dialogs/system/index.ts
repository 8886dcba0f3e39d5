export { SystemDialogs } from './SystemDialogs.tsx'
