import type { WaMessage, WaSession } from '../../../shared/whatsapp.ts'
import type { ProtocolSocket } from './library.ts'

const PHONE = '@s.whatsapp.net'
const LID = '@lid'
const GROUP = '@g.us'

type Address = string | null | undefined
/** The session that knows which phone number stands behind a LID. */
export type LidSource = Pick<WaSession, 'signalRepository'> | undefined

export const isLid = (address: Address): address is string => Boolean(address?.endsWith(LID))
export const isGroup = (address: Address): address is string => Boolean(address?.endsWith(GROUP))
const isPhone = (address: Address): address is string => Boolean(address?.endsWith(PHONE))

export const getEffectiveJid = ({ key }: WaMessage): Address => key.remoteJidAlt || key.remoteJid

export const getEffectiveParticipant = ({ key }: WaMessage): Address => key.participantAlt || key.participant

export const isStatusBroadcast = (message: WaMessage): boolean => getEffectiveJid(message) === 'status@broadcast'

export function isPrivateMessage(message: WaMessage): boolean {
  const address = getEffectiveJid(message)
  return (isPhone(address) || isLid(address)) && !getEffectiveParticipant(message)
}

/** The digits of an address; those of a LID are no phone number. */
export function extractPhoneNumber(address: unknown): string | null {
  if (typeof address !== 'string') return null
  const user = ['@s.whatsapp.net', '@lid', '@g.us', '@c.us'].reduce((rest, server) => rest.replace(server, ''), address)
  const [number = ''] = user.split(':')
  return /^[0-9]+$/.test(number) ? number : null
}

/** The phone-number address behind a LID; any other address, and a LID that nobody knows, comes back unchanged. */
export async function convertLidToPN<A extends Address>(address: A, session: LidSource): Promise<A | string> {
  if (!isLid(address)) return address
  try {
    const known = await session?.signalRepository?.lidMapping?.getPNForLID(address)
    if (known) {
      const phoneAddress = known.includes(':') ? `${known.split(':')[0]}${PHONE}` : known
      console.info(`LID convertido: ${address} -> ${phoneAddress}`)
      return phoneAddress
    }
    console.warn(`⚠️ LID ainda sem PN: ${address}`)
  } catch (error) {
    console.error(`❌ Erro ao converter LID para PN: ${address}`, error)
  }
  return address
}

/** The address under which the application knows the message's chat: by phone number, wherever one is known. */
export async function getChatId(message: WaMessage, session: LidSource): Promise<Address> {
  const chatId = await convertLidToPN(getEffectiveJid(message), session)
  if (!isLid(chatId)) return chatId
  return [message.key.remoteJidAlt, message.key.remoteJid].find(isPhone) ?? chatId
}

/**
 * The address at which WhatsApp takes what is sent to a chat. For most customers it is the LID, which the client knows.
 */
export async function destinationOf(chatId: string, { signalRepository }: ProtocolSocket): Promise<string> {
  if (!isPhone(chatId)) return chatId
  return (await signalRepository.lidMapping.getLIDForPN(chatId)) ?? chatId
}
