export { reply } from './reply.ts'
export { isSpoken } from './spoken.ts'
