export { assistantChannels } from './channels.ts'
