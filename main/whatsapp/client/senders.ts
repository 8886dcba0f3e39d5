import type { WaMessage } from '../../../shared/whatsapp.ts'
import {
  convertLidToPN,
  getChatId,
  getEffectiveJid,
  getEffectiveParticipant,
  isGroup,
  isLid,
  type LidSource,
} from './addresses.ts'
import { formatPhoneNumber } from './phone-numbers.ts'

export interface SenderInfo {
  phoneNumber: string | null
  effectiveJid: string | null
  chatId: string | null
  isGroup: boolean
  participant: string | null
  formattedNumber: string | null
  isLid: boolean
}

/** The digits of an address; those of a LID are no phone number. */
export function extractPhoneNumber(address: unknown): string | null {
  if (typeof address !== 'string') return null
  const user = ['@s.whatsapp.net', '@lid', '@g.us', '@c.us'].reduce((rest, server) => rest.replace(server, ''), address)
  const [number = ''] = user.split(':')
  return /^[0-9]+$/.test(number) ? number : null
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
