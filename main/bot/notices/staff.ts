import { randomUUID } from 'node:crypto'
import {
  chatIdOf,
  normalizePhoneNumber,
  numberOf,
  withCountry,
  withoutWrongCountry,
} from '../../../shared/phone-numbers.ts'
import { HOUR_MS, MINUTE_MS, SECOND_MS } from '../../../shared/units.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { journal } from '../../storage/index.ts'
import { delay } from '../../timing.ts'
import { reportRefusal } from '../../whatsapp/status.ts'
import { askerOf, type ChatAddress, ChatMap, isAsked, lineOf, rememberWords } from '../chat/index.ts'
import { awaited, isPassword } from '../dialogue/index.ts'
import { quotedIn } from '../media/index.ts'
import { accountsOf } from '../numbers/index.ts'
import { chat } from '../sending/index.ts'
import type { Stage } from '../turn.ts'
import { type Customer, isNotice, noticeOf } from './texts.ts'

/** The numbers of an account's staff, by the form in which numbers are compared. Owners have typed some of them twice. */
function staffOf(instanceId: string): Map<string, string> {
  const typed = settings.get(instanceId)!.NUMEROS_NOTIFICACAO
  const known = staffs.get(typed)
  if (known) return known
  const numbers = typed.map(number => withoutWrongCountry(withCountry(number) ?? number))
  const staff = new Map(numbers.map(number => [normalizePhoneNumber(number), number]))
  staffs.set(typed, staff)
  return staff
}

/** They are asked for with every message; a saved change makes a new list. */
const staffs = new WeakMap<string[], Map<string, string>>()

/** What is on its way to the staff, by names of its own: whatever ends the process, the next one sends it. */
const unsent = journal('notices', stored => (typeof stored === 'string' ? stored : undefined))

/** Sends the notices that the last process has not. */
export function startNotices(instanceId: string): () => void {
  for (const [name, text] of [...unsent.entries(instanceId)]) tellStaff(instanceId, text, name)
  return () => {}
}

/**
 * Writes to the numbers of the owner's staff, also where somebody has just written to them from the shop's phone. Gives
 * for each number whether the notice went out; nobody has to wait for that, and no failure leaves here.
 */
export function tellStaff(instanceId: string, text: string, name: string = randomUUID()): Promise<boolean>[] {
  const staff = staffOf(instanceId)
  if (staff.size === 0) return []
  const line = lineOf(instanceId)
  unsent.set(instanceId, name, text)
  const accounts = accountsBehind(instanceId, staff)
  const told = [...staff.keys()].map(async key => {
    const account = (await accounts).get(key)
    // Another phone may have been paired meanwhile, whose customer it is not about.
    if (line !== lineOf(instanceId)) return false
    if (account) return tell({ instanceId, chatId: chatIdOf(account) }, text, `${name} ${key}`)
    console.error(`❌ O número ${staff.get(key)} não tem WhatsApp e não recebe avisos`)
    return false
  })
  void Promise.all(told).then(() => line === lineOf(instanceId) && unsent.delete(instanceId, name))
  return told
}

const LONGEST_LOOK_UP_MS = 15 * SECOND_MS

/** Many people write the ninth digit of a number whose account has none: a message to the longer one reaches nobody. */
async function accountsBehind(instanceId: string, staff: Map<string, string>): Promise<Map<string, string>> {
  const asTyped = [...staff.values()]
  const lookUp = lineOf(instanceId)
    .whenOpen()
    .then(() => Promise.race([accountsOf(instanceId, asTyped), delay(LONGEST_LOOK_UP_MS)]))
  const accounts = await lookUp.catch(() => {})
  return new Map((accounts ?? asTyped).map(account => [normalizePhoneNumber(account), account]))
}

/** Asks the staff who get it. */
const NOTICE = 'aviso'

/** When each of the staff last got a notice or answered one, in milliseconds since 1970. */
const notices = new ChatMap<number>()

async function tell(to: ChatAddress, text: string, once: string): Promise<boolean> {
  // Who tries the assistant out at that moment still has its question to answer.
  const asks = (awaited(to) && askerOf(to)) ?? NOTICE
  try {
    notices.set(to, now())
    const manner = { once, asks, evenIfTakenOver: true, isNews: false, isAnswer: false }
    return await chat(to.instanceId, to.chatId).say(text, manner)
  } catch (error) {
    console.error(`❌ O aviso para ${to.chatId} não foi enviado:`, error)
    return false
  }
}

/** Keeps what a customer says for whoever is to get back to him, but for his passwords. */
export const wordsForStaff: Stage = turn => {
  if (!isPassword(turn, turn.typedText)) rememberWords(turn, 'customer', turn.typedText || '📎')
  return false
}

/** Whoever has called the staff so often within an hour is known to them: no machine or joker may do it without end. */
const MOST_CALLS = 10

/** Since when the staff were called for each chat, for an hour, and how often. */
const calls = new ChatMap<{ began: number; times: number }>()

/**
 * Has the staff get back to a customer: they hear what it is about, who he is and what was said last. False where it
 * reaches none of them: then nothing may be promised to him. What does promise it is said with `owes`.
 */
export async function callStaff(customer: Customer, news: string, answer?: string): Promise<boolean> {
  const earlier = calls.get(customer)
  const { began, times } = earlier && now() - earlier.began < HOUR_MS ? earlier : { began: now(), times: 0 }
  if (times >= MOST_CALLS) return true
  const id = customer.msg?.key.id
  // After a crash the turn may be done again from its beginning.
  const name = id ? `${id} ${news}` : undefined
  const notices = tellStaff(customer.instanceId, noticeOf(customer, news, answer), name)
  const reached = notices.map(async isTold => (await isTold) || Promise.reject(new Error('Aviso não enviado')))
  const isReached = await Promise.any(reached).catch(() => false)
  if (isReached) {
    known.add(customer)
    calls.set(customer, { began, times: times + 1 })
  } else if (notices.length > 0) {
    // A mistyped number is noticed by nobody else: the owner is to see to the customer, unless he is answered now.
    reportRefusal(customer.instanceId, customer.chatId, true)
  }
  return isReached
}

/** Of whom the staff have heard: one object for each turn. */
const known = new WeakSet<Customer>()

/** Whether the staff have already heard of this turn, whatever it was about. */
export const staffKnow = (turn: Customer): boolean => known.has(turn)

const PATIENCE_MS = 10 * MINUTE_MS

export const isStaff = ({ instanceId, chatId }: ChatAddress): boolean =>
  staffOf(instanceId).has(normalizePhoneNumber(numberOf(chatId)))

/**
 * Whether one of the staff answers a notice with a message, or goes on with his answer. All else that they write is a
 * customer's: they try things out.
 */
export function answersNotice({ msg, ...chat }: ChatAddress & { msg: WaMessage }): boolean {
  if (msg.key.fromMe || !isStaff(chat)) return false
  const isLatest = isAsked(chat, NOTICE) && now() - notices.get(chat)! < PATIENCE_MS
  const isAnswer = isLatest || isNotice(quotedIn(msg) ?? '')
  if (isAnswer) notices.set(chat, now())
  return isAnswer
}
