import { deflateSync } from 'node:zlib'
import { type BinaryNode, proto } from 'baileys'
import type { Conversations } from './conversations.ts'
import { type Device, deliver } from './devices.ts'
import { sealed, unsealed } from './letters.ts'
import { childrenOf, newId, node } from './nodes.ts'

const { PEER_DATA_OPERATION_REQUEST_RESPONSE_MESSAGE, HISTORY_SYNC_NOTIFICATION } = proto.Message.ProtocolMessage.Type

/** What a phone and its linked devices tell each other, and nobody gets to see. */
export function createCompanionship(conversations: Conversations, seconds: () => number) {
  function tell(device: Device, protocolMessage: proto.Message.IProtocolMessage): void {
    const { jid, name, number } = device.account
    const envelope = { id: newId(), t: seconds(), from: jid, category: 'peer', notify: name || number }
    deliver(device, node('message', envelope, [sealed({ protocolMessage })]))
  }

  return {
    /** A device asks its phone what was in messages that came without their content. */
    answer(device: Device, letter: BinaryNode): void {
      const request = unsealed(childrenOf(letter)[0]!).protocolMessage?.peerDataOperationRequestMessage
      const ids = request?.placeholderMessageResendRequest?.map(({ messageKey }) => messageKey!.id!) ?? []
      const posts = ids.flatMap(id => conversations.find(device.account, id)?.post ?? [])
      const peerDataOperationResult = posts
        .filter(({ content, form }) => content && form !== 'once')
        .map(({ message: { id }, content: message }) => {
          const webMessageInfoBytes = proto.WebMessageInfo.encode({ key: { id }, message }).finish()
          return { placeholderMessageResendResponse: { webMessageInfoBytes } }
        })
      tell(device, {
        type: PEER_DATA_OPERATION_REQUEST_RESPONSE_MESSAGE,
        peerDataOperationRequestResponseMessage: { stanzaId: letter.attrs.id, peerDataOperationResult },
      })
    },

    /** A phone tells a new device which chats it has: who stands behind their LIDs. */
    introduce(device: Device): void {
      const partners = conversations.of(device.account).flatMap(({ members }) => members)
      const people = partners.filter(({ addressing }) => addressing !== 'hidden')
      const phoneNumberToLidMappings = people.map(({ jid, lid }) => ({ pnJid: jid, lidJid: lid }))
      const syncType = proto.HistorySync.HistorySyncType.INITIAL_BOOTSTRAP
      const history = proto.HistorySync.encode({ syncType, phoneNumberToLidMappings }).finish()
      const historySyncNotification = { syncType, initialHistBootstrapInlinePayload: deflateSync(history) }
      tell(device, { type: HISTORY_SYNC_NOTIFICATION, historySyncNotification })
    },
  }
}
