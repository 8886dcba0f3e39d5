export { hasMessages, storeMessageInBuffer, takeMessages } from './buffer.ts'
export { ChatMap } from './chat-map.ts'
export {
  addNumberOutsideFluxo,
  chatsInFlows,
  getChatFluxo,
  isNumberOutsideFluxo,
  removeChatFluxo,
  setChatFluxo,
  updateChatActivity,
} from './flow-membership.ts'
export { chatsAtWork, currentSession, lineEnded, lineLost, lineOpened, openLine, renewed } from './line.ts'
export {
  addExcludedNumbersByIntervention,
  deleteExcludedNumbersByIntervention,
  hasExcludedNumbersByIntervention,
} from './takeover.ts'
