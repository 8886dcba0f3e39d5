export { neverTires, repeatsItself } from './machines.ts'
export { reply } from './reply.ts'
