export { accountsOf, lookUp } from './accounts.ts'
