import { HOUR_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { reportRefusal } from '../../whatsapp/status.ts'
import { A_FILE, ChatMap, type Heard, rememberWords } from '../chat/index.ts'
import { isPassword } from '../dialogue/index.ts'
import { bringsFile } from '../media/index.ts'
import { contentOf, type Stage, type Turn } from '../turn.ts'
import { tellStaff } from './notices.ts'
import { type Customer, noticeOf } from './texts.ts'

/** Keeps what a customer says for whoever is to get back to him, but for his passwords. */
export const wordsForStaff: Stage = turn => {
  const news = turn.heard.filter(isNews)
  if (news.length > 0 && !isPassword(turn, turn.typedText)) rememberWords(turn, 'customer', wordsIn(contentOf(news)))
  return false
}

/** What has waited was noted when it came, but for a voice note that nobody could hear then. */
const isNews = ({ readBefore, wasForPerson, isVoiceNote }: Heard): boolean =>
  isVoiceNote || (readBefore === undefined && !wasForPerson)

/** "Quanto fica?" may be about the picture that came with it. */
const wordsIn = ({ heard, typedText }: Pick<Turn, 'heard' | 'typedText'>): string =>
  typedText && !heard.some(({ msg }) => bringsFile(msg)) ? typedText : `${A_FILE} ${typedText}`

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

/** The turns of which the staff have heard. */
const known = new WeakSet<Customer>()

/** Whether the staff have already heard of this turn, whatever it was about. */
export const staffKnow = (turn: Customer): boolean => known.has(turn)
