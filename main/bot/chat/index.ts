export { allSilentSince, breakSilence, isActive, lastQuestion, silence, silentSince, stayActive } from './activity.ts'
export {
  hasMessages,
  storeMessageInBuffer,
  takeAllMessages,
  takeMessages,
  type Waiting,
  wordsOf,
} from './buffer.ts'
export { type ChatAddress, ChatMap, isAtWork, WorkMap } from './chat-map.ts'
export { expirationIn, setExpiration } from './disappearing.ts'
export { betweenAnswers, type Floor, floorOf, isSpeaking } from './floor.ts'
export {
  addNumberOutsideFluxo,
  chatsInFlows,
  flowMembership,
  flowMembershipNow,
  getChatFluxo,
  isNumberOutsideFluxo,
  removeChatFluxo,
  restoreFlowMembership,
  setChatFluxo,
  updateChatActivity,
} from './flow-membership.ts'
export {
  forgetHistory,
  latestWordsIn,
  registerMessageOnHistory,
  rememberWords,
  takeHistory,
} from './history.ts'
export { type Line, lineEnded, lineOf } from './line.ts'
export { createQueues } from './queues.ts'
export {
  addExcludedNumbersByIntervention,
  deleteExcludedNumbersByIntervention,
  hasExcludedNumbersByIntervention,
} from './takeover.ts'
