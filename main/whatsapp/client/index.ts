export {
  convertLidToPN,
  getChatId,
  getEffectiveJid,
  getEffectiveParticipant,
  isGroupMessage,
  isPrivateMessage,
  isStatusBroadcast,
} from './addresses.ts'
export { belongsToPairing } from './credentials.ts'
export { newMessageId } from './delivery.ts'
export {
  getAllProtocolFunctions,
  getAllWhatsAppFunctions,
  getDelay,
  getDisconnectReason,
  getDownloadMediaMessage,
  getFetchLatestVersion,
  getIsPnUser,
  getMakeWASocket,
  getProto,
  getUseMultiFileAuthState,
  getWAMessageAddressingMode,
  type LoadProtocol,
  loadProtocolLibrary,
  type ProtocolLibrary,
  type ProtocolSocket,
  useProtocolLibrary,
} from './library.ts'
export { endsPairing } from './meanings.ts'
export {
  formatPhoneNumber,
  isPhoneNumberMatch,
  removeNineFromPhoneNumber,
} from './phone-numbers.ts'
export { extractPhoneNumber, getSenderInfo, getSenderPhoneNumber, type SenderInfo } from './senders.ts'
export { openSession } from './session.ts'
