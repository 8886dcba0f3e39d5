export { apologies, isApology } from './apologies.ts'
export { findTrouble } from './check.ts'
export type * from './engine.ts'
export { completeEngine, engineNamed, engines, getHandler } from './engines.ts'
export { videoTooLarge } from './file-reply.ts'
export {
  generateCustomResponse,
  generateCustomResponseDisparoInteligente,
  generateCustomResponseFollowUp,
  generateCustomResponseRESUMO_CONVERSA,
  generateMessageWithGPT,
} from './generators/index.ts'
export { spokenLanguage } from './languages.ts'
export {
  matchWithAI,
  matchWithAIASAAS,
  matchWithAIForScheduling,
  matchWithAIRESUMO,
} from './matchers/index.ts'
export { Declined } from './requests.ts'
export { troubleOf } from './troubles.ts'
