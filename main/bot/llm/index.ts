export { isApology } from './apologies.ts'
export { completeEngine, engineNamed, engines, getHandler } from './engines.ts'
