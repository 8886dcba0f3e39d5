export { accountsOf } from './accounts.ts'
export { recognize } from './hidden.ts'
