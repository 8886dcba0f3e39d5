import type { Feed } from '../../../shared/feeds.ts'
import { chatIdOf, withCountry } from '../../../shared/phone-numbers.ts'
import { DAY_MS, HOUR_MS } from '../../../shared/units.ts'
import { MessageRefused } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { LatestMap } from '../../latest-map.ts'
import { limitOf } from '../../whatsapp/status.ts'
import {
  addNumberOutsideFluxo,
  type ChatAddress,
  expectCustomer,
  getChatFluxo,
  heardAt,
  isActive,
  isExpected,
  isInTheMiddle,
  isWithPerson,
  silentSince,
} from '../chat/index.ts'
import { awaited } from '../dialogue/index.ts'
import { askerBehind, flowInCharge } from '../flows/index.ts'
import type { Manner } from '../sending/index.ts'
import { attachmentOf } from './attachment.ts'
import { logFailure } from './failures.ts'
import { findAccount, type Order, sendMedia, sendText } from './sending.ts'
import { markDelivered, type WaitingMessage, waitingMessages } from './service.ts'

/** So many numbers are looked up at once: each request is followed by a pause. */
const NUMBERS_TOGETHER = 50

/** Brings what waits at the service to its customers, one after another, for as long as the feed is on. */
export async function deliverWaiting(instanceId: string, feed: Feed, isOn: () => boolean): Promise<void> {
  const messages = await waitingMessages(feed, instanceId)
  for (const [place, message] of messages.entries()) {
    if (!isOn()) return
    const first = place - (place % NUMBERS_TOGETHER)
    const neighbours = messages.slice(first, first + NUMBERS_TOGETHER)
    try {
      await deliver({ instanceId, feed, message, neighbours })
    } catch (error) {
      logFailure(`A mensagem ${message.id} do serviço (${feed} ${instanceId}) continua pendente`, error)
    }
  }
}

interface Delivery {
  instanceId: string
  feed: Feed
  message: WaitingMessage
  neighbours: WaitingMessage[]
}

/** What went out, however often the service hands it over again. */
const sent = new LatestMap<string, true>()
/** When WhatsApp refused a message, in milliseconds since 1970. */
const refused = new LatestMap<string, number>()

/** How each feed speaks: a flow's message answers what the customer has written, the others tell him something. */
const manners: Record<Feed, Manner> = {
  reminders: { inPassing: true, evenIfTakenOver: true },
  orders: { inPassing: true },
  messages: { isAnswer: true },
}

async function deliver(delivery: Delivery): Promise<void> {
  const { instanceId, feed, message } = delivery
  // The service may begin its ids anew.
  const once = [feed, message.id, phoneOf(message), message.message].join(' ')
  const name = `${instanceId} ${once}`
  if (!sent.has(name)) {
    const chatId = await chatOf(delivery)
    if (!chatId) throw new Error(`O número "${phoneOf(message)}" não tem WhatsApp`)
    const chat = { instanceId, chatId }
    if (
      isOvertaken(feed, name, chat) ||
      isLate(feed, name) ||
      isRefused(chat, refused.get(name)) ||
      isUnwelcome(feed, chat)
    )
      return
    try {
      const asks = feed === 'messages' ? askerBehind(chat, message.message) : undefined
      if (!(await send({ ...chat, ...manners[feed], asks, once }, message))) return
    } catch (error) {
      if (error instanceof MessageRefused && !error.limit) refused.set(name, now())
      throw error
    }
    sent.set(name, true)
    if (feed === 'reminders' && !isExpected(chatId)) expectCustomer(chat, now() + DAY_MS)
    console.log(`🔔 A mensagem ${message.id} do serviço (${feed}) foi para ${chatId}`)
    if (message.desativarFluxo === true) addNumberOutsideFluxo(chatId)
  }
  await markDelivered(feed, instanceId, message.id)
}

/** Every attempt that WhatsApp refuses counts against the account, which may be locked for good. */
const isRefused = (chat: ChatAddress, refusedAt = -1): boolean =>
  refusedAt >= heardAt(chat) || Boolean(limitOf(chat.instanceId) && !silentSince(chat))

/** Only a reminder cannot wait for a person or for the end of a dialogue. */
function isUnwelcome(feed: Feed, chat: ChatAddress): boolean {
  if (feed === 'reminders') return false
  // Who waits for a flow's answer is in the middle of nothing else, unless a dialogue has asked him something.
  const isBusy = isInTheMiddle(chat) && (feed === 'orders' || awaited(chat) !== undefined)
  return isBusy || isWithPerson(chat)
}

/** What flows have said to customers with whom a person spoke. */
const overtaken = new LatestMap<string, true>()

/** "Não entendi. Digite 1 ou 2" makes no sense to who has been served by a person meanwhile. */
function isOvertaken(feed: Feed, name: string, chat: ChatAddress): boolean {
  if (feed === 'messages' && isWithPerson(chat) && flowInCharge(chat)) overtaken.set(name, true)
  return overtaken.has(name)
}

/** "Amanhã, às 10" is false the next day. */
const TIMELY_MS = 12 * HOUR_MS
/** When each reminder was first to go out, in milliseconds since 1970. */
const begun = new LatestMap<string, number>()

function isLate(feed: Feed, name: string): boolean {
  if (feed !== 'reminders') return false
  const since = begun.get(name) ?? now()
  begun.set(name, since)
  return now() - since > TIMELY_MS
}

const phoneOf = ({ customer_phone, phone }: WaitingMessage): string => customer_phone ?? phone ?? ''

/** An address that hides a number has so many digits; hardly any telephone has. */
const HIDDEN_DIGITS = 14

/** Who has just written is answered at once; all others may have no account. */
async function chatOf({ instanceId, feed, message, neighbours }: Delivery): Promise<string | undefined> {
  const number = withCountry(phoneOf(message))
  if (!number) return undefined
  // Flows know a customer who hides his number by another one, which may be a stranger's telephone.
  const hidden = `${number}@lid`
  if (silentSince({ instanceId, chatId: hidden })) return hidden
  // "51987654321" is Peruvian or lacks its 55: who writes under it is Peruvian.
  const asGiven = chatIdOf(phoneOf(message).replace(/\D/g, ''))
  if (silentSince({ instanceId, chatId: asGiven }) || getChatFluxo(asGiven)) return asGiven
  const chatId = chatIdOf(number)
  if (isActive({ instanceId, chatId })) return chatId
  const numbers = neighbours.flatMap(neighbour => withCountry(phoneOf(neighbour)) ?? [])
  const account = await findAccount(instanceId, number, numbers)
  // He may have written before the last start.
  const mayBeHidden = feed === 'messages' && number.length >= HIDDEN_DIGITS
  return account ?? (mayBeHidden ? hidden : undefined)
}

/** False where a person has taken the chat over. What holds nothing that can be sent counts as sent. */
async function send(to: Order, { id, message, arquivo }: WaitingMessage): Promise<boolean> {
  const file = arquivo ? attachmentOf(arquivo) : undefined
  if (file) return sendMedia(to, file, message)
  if (arquivo) console.error(`❌ O arquivo da mensagem ${id} não pôde ser lido`)
  return sendText(to, message)
}
