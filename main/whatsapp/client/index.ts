export { extractPhoneNumber, getChatId, isPrivateMessage, isStatusBroadcast } from './addresses.ts'
export { belongsToPairing } from './credentials.ts'
export { newMessageId } from './delivery.ts'
export * from './facilities.ts'
export {
  type LoadProtocol,
  loadProtocolLibrary,
  type ProtocolLibrary,
  type ProtocolSocket,
  useProtocolLibrary,
} from './library.ts'
export { messageFrom } from './restored.ts'
export { openSession } from './session.ts'
