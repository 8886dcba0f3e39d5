export { apologyFor } from './apologies.ts'
export { findOut } from './asking.ts'
export { findTrouble } from './check.ts'
export type * from './engine.ts'
export { completeEngine, engineNamed, engines, getHandler } from './engines.ts'
export { isSeen, withoutNote } from './file-reply.ts'
export {
  generateCustomResponse,
  generateCustomResponseDisparoInteligente,
  generateCustomResponseFollowUp,
  generateCustomResponseRESUMO_CONVERSA,
  generateMessageWithGPT,
} from './generators/index.ts'
export {
  matchWithAI,
  matchWithAIASAAS,
  matchWithAIForScheduling,
  matchWithAIRESUMO,
} from './matchers/index.ts'
export { patiently } from './patience.ts'
export * from './questions.ts'
export { Declined, isTrouble, ServiceError } from './requests.ts'
export { whenBack } from './troubles.ts'
