export { asCalled, tellStaff } from './notices.ts'
