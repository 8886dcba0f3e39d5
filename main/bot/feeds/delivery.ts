import type { Feed } from '../../../shared/feeds.ts'
import { chatIdOf, normalizePhoneNumber } from '../../../shared/phone-numbers.ts'
import { telephoneOf } from '../../../shared/telephones.ts'
import { LatestMap } from '../../latest-map.ts'
import { limitOf } from '../../whatsapp/status.ts'
import { addNumberOutsideFluxo, type ChatAddress, silentSince } from '../chat/index.ts'
import { accountsInTime } from '../numbers/index.ts'
import { chat, type Manner } from '../sending/index.ts'
import { attachmentOf } from './attachment.ts'
import { sendMedia } from './sending.ts'
import { markDelivered, type WaitingMessage, waitingMessages } from './service.ts'

/** Brings what waits at the service to its customers, one after another, for as long as the feed is on. */
export async function deliverWaiting(instanceId: string, feed: Feed, isOn: () => boolean): Promise<void> {
  const messages = await waitingMessages(feed, instanceId)
  const phones = messages.map(({ phone }) => phone)
  const chatWith = await findChats(instanceId, phones)
  for (const message of messages) {
    if (!isOn()) return
    const chatId = chatWith(message.phone)
    try {
      if (!chatId) throw new Error(`o número "${message.phone}" não foi encontrado no WhatsApp`)
      await deliver({ instanceId, chatId }, feed, message)
    } catch (error) {
      console.error(`❌ A mensagem ${message.id} do serviço (${feed}) continua pendente:`, (error as Error).message)
    }
  }
}

/** Finds the chat with each telephone, in one look-up for all that have not written to the account. */
async function findChats(instanceId: string, phones: string[]): Promise<(phone: string) => string | undefined> {
  // The systems behind flows know a customer by the digits of his address, which may hide his number.
  const known = (phone: string) => {
    const digits = phone.replace(/\D/g, '')
    return [chatIdOf(digits), `${digits}@lid`].find(chatId => silentSince({ instanceId, chatId }))
  }
  const numbers = phones.filter(phone => !known(phone)).flatMap(phone => telephoneOf(phone) ?? [])
  // Without an answer from WhatsApp only these wait for the next round.
  const accounts = await accountsInTime(instanceId, numbers).catch(error => {
    console.error('❌ Os números das mensagens do serviço não foram verificados:', (error as Error).message)
    return []
  })
  const found = new Map(accounts.map(account => [normalizePhoneNumber(account), chatIdOf(account)]))
  return phone => known(phone) ?? found.get(normalizePhoneNumber(telephoneOf(phone) ?? ''))
}

/** The messages that went out. The service hands them over again until it has taken in that they are delivered. */
const sent = new LatestMap<string, true>()

async function deliver(to: ChatAddress, feed: Feed, message: WaitingMessage): Promise<void> {
  const { instanceId, chatId } = to
  // The service may begin its ids anew.
  const occasion = `${feed} ${message.id} ${message.message}`
  const name = `${instanceId} ${chatId} ${occasion}`
  if (!sent.has(name)) {
    // Each attempt that WhatsApp refuses counts against the account.
    if (limitOf(instanceId) && !silentSince(to)) return
    // A flow answers the customer; all else is said of the shop's own accord.
    if (!(await send(to, message, feed === 'messages' ? {} : { evenIfTakenOver: true, unasked: occasion }))) return
    sent.set(name, true)
    console.log(`🔔 A mensagem ${message.id} do serviço (${feed}) foi para ${chatId}`)
    if (message.desativarFluxo === true) addNumberOutsideFluxo(chatId)
  }
  await markDelivered(feed, instanceId, message.id)
}

/** False where it is held back. A message that holds nothing to send counts as sent. */
async function send(to: ChatAddress, { id, message, arquivo }: WaitingMessage, manner: Manner): Promise<boolean> {
  const file = arquivo ? attachmentOf(arquivo) : undefined
  if (file) return sendMedia(to, file, message, manner)
  if (arquivo) console.error(`❌ O arquivo da mensagem ${id} não pôde ser lido`)
  return chat(to.instanceId, to.chatId).say(message, manner)
}
