export { Answer, allUnsaid, type Speech, type Unsaid } from './answer.ts'
export { isAutomatic } from './automatic.ts'
export {
  correctMessage,
  dropMessages,
  type Heard,
  hasMessages,
  storeMessageInBuffer,
  takeMessages,
} from './buffer.ts'
export { ChatJournal } from './chat-journal.ts'
export { type ChatAddress, ChatMap, IdMap, isAtWork, WorkMap } from './chat-map.ts'
export {
  allSilentSince,
  customerWrote,
  type Effect,
  heardAt,
  isActive,
  isLeftAlone,
  personWrote,
  saidAt,
  shopSaid,
  silentSince,
  stayActive,
} from './conversation.ts'
export { expirationIn, setExpiration } from './disappearing.ts'
export { expectCustomer, isComing, isExpected } from './expected.ts'
export { betweenAnswers, type Floor, floorOf, isSpeaking } from './floor.ts'
export {
  addNumberOutsideFluxo,
  chatsInFlows,
  getChatFluxo,
  isNumberOutsideFluxo,
  removeChatFluxo,
  restoreFlowMembership,
  setChatFluxo,
  updateChatActivity,
} from './flow-membership.ts'
export {
  registerMessageOnHistory,
  registerWordsOnHistory,
  takeHistory,
} from './history.ts'
export {
  A_FILE,
  forgetWords,
  hasJustShown,
  inOneLine,
  isUnanswered,
  lastRead,
  latestWords,
  modelForgets,
  rememberWords,
  takeEarlierWords,
} from './latest-words.ts'
export {
  dropLeftOver,
  isBackInTime,
  LONGEST_WAIT_MS,
  leaveForNextTurn,
  leftOverOf,
  recall,
  takeLeftOver,
  waitsForModel,
} from './left-over.ts'
export { type Line, lineEnded, lineOf } from './line.ts'
export { idsOf, knownAs, nameChat, whenNamed } from './names.ts'
export {
  askedAt,
  askedBy,
  askerOf,
  asksSomething,
  isAsked,
  isOpenQuestion,
  isOvertaken,
  reopenQuestion,
} from './questions.ts'
export { createQueues } from './queues.ts'
export { ResumableMap } from './resumable.ts'
export { silence } from './silence.ts'
export { allTakenIn, readBefore, seenTo, type TakenIn, takeIn, tellOnce } from './taken-in.ts'
export {
  addExcludedNumbersByIntervention as handToPerson,
  adoptTakeOvers,
  backAt,
  deleteExcludedNumbersByIntervention as handToAssistant,
  hasExcludedNumbersByIntervention as isWithPerson,
  isAskedByPerson,
  takenOverAt,
} from './takeover.ts'
export { saysThanks } from './thanks.ts'
export { isInTheMiddle, isOurTurn, isPromised, settle, waitsAnew, waitsForAnswer, waitsUntil } from './waiting.ts'
