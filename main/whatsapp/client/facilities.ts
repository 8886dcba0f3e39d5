// What the protocol's client offers beside sessions. The application itself needs none of it.

import { normalizePhoneNumber } from '../../../shared/phone-numbers.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import {
  convertLidToPN,
  extractPhoneNumber,
  getChatId,
  getEffectiveJid,
  getEffectiveParticipant,
  isGroup,
  isLid,
  type LidSource,
} from './addresses.ts'
import { loadProtocolLibrary } from './library.ts'

export { convertLidToPN, getEffectiveJid, getEffectiveParticipant }

/** The library's own facilities, taken from one load. */
export async function getAllProtocolFunctions() {
  const loaded = await loadProtocolLibrary()
  return {
    makeWASocket: loaded.makeWASocket,
    useMultiFileAuthState: loaded.useMultiFileAuthState,
    fetchLatestVersion: loaded.fetchLatestWaWebVersion,
    DisconnectReason: loaded.DisconnectReason,
    delay: loaded.delay,
    downloadMediaMessage: loaded.downloadMediaMessage,
    proto: loaded.proto,
    isPnUser: loaded.isPnUser,
    WAMessageAddressingMode: loaded.WAMessageAddressingMode,
  }
}

export { getAllProtocolFunctions as getAllWhatsAppFunctions }

type Facilities = Awaited<ReturnType<typeof getAllProtocolFunctions>>

const facility =
  <Name extends keyof Facilities>(name: Name) =>
  async (): Promise<Facilities[Name]> =>
    (await getAllProtocolFunctions())[name]

export const getMakeWASocket = facility('makeWASocket')
export const getUseMultiFileAuthState = facility('useMultiFileAuthState')
export const getFetchLatestVersion = facility('fetchLatestVersion')
export const getDisconnectReason = facility('DisconnectReason')
export const getDelay = facility('delay')
export const getDownloadMediaMessage = facility('downloadMediaMessage')
export const getProto = facility('proto')
export const getIsPnUser = facility('isPnUser')
export const getWAMessageAddressingMode = facility('WAMessageAddressingMode')

export const isGroupMessage = (message: WaMessage): boolean => isGroup(getEffectiveJid(message))

export interface SenderInfo {
  phoneNumber: string | null
  effectiveJid: string | null
  chatId: string | null
  isGroup: boolean
  participant: string | null
  formattedNumber: string | null
  isLid: boolean
}

export async function getSenderPhoneNumber(message: WaMessage, session: LidSource): Promise<string | null> {
  try {
    if (!isGroup(message.key.remoteJid)) return extractPhoneNumber(await getChatId(message, session))
    return extractPhoneNumber(await convertLidToPN(getEffectiveParticipant(message), session))
  } catch (error) {
    console.error('Erro ao obter número do remetente:', error)
    return null
  }
}

const unknownSender: SenderInfo = {
  phoneNumber: null,
  effectiveJid: null,
  chatId: null,
  isGroup: false,
  participant: null,
  formattedNumber: null,
  isLid: false,
}

export async function getSenderInfo(message: WaMessage, session: LidSource): Promise<SenderInfo> {
  try {
    const phoneNumber = await getSenderPhoneNumber(message, session)
    const effectiveJid = getEffectiveJid(message) ?? null
    const chatId = (await getChatId(message, session)) ?? null
    const inGroup = isGroup(message.key.remoteJid)
    const participant = (inGroup && getEffectiveParticipant(message)) || null
    return {
      phoneNumber,
      effectiveJid,
      chatId,
      isGroup: inGroup,
      participant,
      formattedNumber: phoneNumber && formatPhoneNumber(phoneNumber),
      isLid: isLid(effectiveJid) || isLid(participant),
    }
  } catch (error) {
    console.error('Erro ao obter informações do remetente:', error)
    return { ...unknownSender }
  }
}

const digitsOf = (text: string): string => text.replace(/[^0-9]/g, '')

/** A Brazilian mobile number in its older, shorter form: without the ninth digit, which follows the area code. */
export function removeNineFromPhoneNumber(number: string): string {
  const digits = digitsOf(number)
  return digits.length === 13 && digits.startsWith('55') ? digits.slice(0, 4) + digits.slice(5) : digits
}

/** The form in which list numbers are compared; never an address of the protocol. */
export function formatPhoneNumber(number: string): string {
  const digits = removeNineFromPhoneNumber(number)
  return digits && `${digits}@c.us`
}

export const isPhoneNumberMatch = (one: string, other: string): boolean =>
  normalizePhoneNumber(one) === normalizePhoneNumber(other)
