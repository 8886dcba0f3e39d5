import type { BinaryNode, UserFacingSocketConfig, WASocket } from 'baileys'

type Client = typeof import('baileys')

/** What the application uses of the protocol client; the installed package offers all of it. */
export interface ProtocolLibrary {
  makeWASocket(options: UserFacingSocketConfig): ProtocolSocket
  useMultiFileAuthState: Client['useMultiFileAuthState']
  BufferJSON: Client['BufferJSON']
  fetchLatestWaWebVersion: Client['fetchLatestWaWebVersion']
  DisconnectReason: Pick<Client['DisconnectReason'], 'loggedOut'>
  delay(milliseconds: number): Promise<void>
  downloadMediaMessage: Client['downloadMediaMessage']
  proto: Client['proto']
  isPnUser: Client['isPnUser']
  WAMessageAddressingMode: Client['WAMessageAddressingMode']
}

export interface ProtocolSocket
  extends Pick<
    WASocket,
    | 'user'
    | 'logout'
    | 'end'
    | 'sendPresenceUpdate'
    | 'readMessages'
    | 'requestPlaceholderResend'
    | 'onWhatsApp'
    | 'relayMessage'
    | 'waitForMessage'
    | 'sendMessageAck'
    | 'sendNode'
    | 'fetchAccountReachoutTimelock'
  > {
  ws: { readonly isOpen: boolean; on(event: string, listener: (node: BinaryNode) => void): unknown }
  ev: Pick<WASocket['ev'], 'on' | 'emit'>
  signalRepository: { lidMapping: Pick<WASocket['signalRepository']['lidMapping'], 'getPNForLID' | 'getLIDForPN'> }
  sendMessage(...message: Parameters<WASocket['sendMessage']>): ReturnType<WASocket['sendMessage']>
}

export type LoadProtocol = () => Promise<ProtocolLibrary>

let load: LoadProtocol = () => import('./installed-library.ts')
let library: ProtocolLibrary | undefined

/** Puts another library in the place of the installed one. */
export function useProtocolLibrary(other: LoadProtocol): void {
  load = other
  library = undefined
}

export async function loadProtocolLibrary(): Promise<ProtocolLibrary> {
  if (library) return library
  try {
    library = await load()
    console.info('📚 Biblioteca do WhatsApp carregada.')
    return library
  } catch (error) {
    console.error('❌ A biblioteca do WhatsApp não pôde ser carregada:', error)
    throw error
  }
}
