export { intents } from './intents.ts'
