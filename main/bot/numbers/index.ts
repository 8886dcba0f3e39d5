export { accountsInTime, accountsOf, lookUp } from './accounts.ts'
