export { neverTires } from './machines.ts'
export { reply } from './reply.ts'
