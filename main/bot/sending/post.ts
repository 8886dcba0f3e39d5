import type { AnyMessageContent } from 'baileys'
import { MessageRefused, type WaSession } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { delay } from '../../timing.ts'
import { newMessageId } from '../../whatsapp/client/index.ts'
import {
  betweenAnswers,
  type ChatAddress,
  type Effect,
  expirationIn,
  type Floor,
  isWithPerson,
  type Line,
  registerMessageOnHistory,
  rememberWords,
  type Speech,
  shopSaid,
} from '../chat/index.ts'
import { hasSentMessagesIds, rememberSent } from './message-ids.ts'
import { refusalIn, refused, taken } from './refusals.ts'

/** Whom something is sent to. */
export interface Recipient extends ChatAddress {
  /** Where a person has written since then, in milliseconds since 1970, nothing more is said. */
  since: number
  /** The account's line at that time: nothing goes out through another account. */
  line: Line
  /** What is said as a part of an answer waits for its place among the chat's answers. */
  floor?: Floor
}

export interface Manner extends Effect {
  /** Also speaks where a person has taken the chat over. */
  evenIfTakenOver?: boolean
  /**
   * Names for good what goes out of the shop's own accord. Sent again after a crash, it arrives once, and no customer
   * misses an answer where WhatsApp refuses it.
   */
  once?: string
  /** Whether the chat's model is to know of it. Of what is said outside a turn it does, unless this is false. */
  isNews?: boolean
  /** It is the next part of an answer. */
  goesOn?: boolean
  /** It is no part of the conversation: what the customer says next belongs to what was said before. */
  isAside?: boolean
  /** What a recording says. */
  words?: string
  /** What a picture or a film is called, which has no name on its way. */
  fileName?: string
  /**
   * Its turn has more to say. After a crash the turn is done again from its beginning, while any other message is taken for
   * the end of it.
   */
  hasMore?: boolean
}

/**
 * Sends a message once `prepare` is done; a line that breaks holds it up, but does not cost the customer the message.
 * False when it was held back because a person looks after the chat. Raises when WhatsApp refuses it.
 */
export async function post(
  to: Recipient & Manner,
  content: AnyMessageContent,
  prepare?: Preparation,
): Promise<boolean> {
  // A reminder between two sentences of an answer would confuse the customer.
  if (to.once && !to.floor) return betweenAnswers(to, () => send(to, content, prepare))
  await to.floor?.whenFree()
  return send(to, content, prepare)
}

type Preparation = (session: WaSession) => Promise<void>

/** After a drop the owner's own messages arrive a moment after the line is back: he may have taken the chat over. */
const MISSED_ARRIVES_MS = 2000

async function send(to: Recipient & Manner, content: AnyMessageContent, prepare?: Preparation): Promise<boolean> {
  const earlier = refusalIn(to)
  if (earlier) throw earlier
  const id = idFor(to, content)
  rememberSent(id)
  try {
    return await to.line.through(async session => {
      if (isHeldBack(to)) return false
      to.floor?.answer?.begins()
      await (prepare ? prepare(session) : delay(to.line.openedAt + MISSED_ARRIVES_MS - now()))
      if (isHeldBack(to)) return false
      await session.sendMessage(to.chatId, content, { id, ephemeralExpiration: expirationIn(to) })
      taken(to)
      remember({ ...to, messageId: id }, content)
      return true
    })
  } catch (error) {
    if (error instanceof MessageRefused) refused(to, error, to.once === undefined)
    throw error
  }
}

/** What is sent again after a crash has the same id, and phones show it once. */
function idFor({ once, floor }: Pick<Recipient & Manner, 'once' | 'floor'>, content: AnyMessageContent): string {
  const [kind] = Object.keys(content)
  if (once) return newMessageId(`${once} ${kind}`)
  const id = floor?.answer?.idOf('text' in content ? content.text : `${kind}`) ?? newMessageId()
  // Who has waited until the models were back may be asked the same once more.
  return hasSentMessagesIds(id) ? idFor({ floor }, content) : id
}

/** Notes what is being said, for the process that may have to end it. */
export function keep({ instanceId, chatId, since, line, floor, ...manner }: Recipient & Manner, speech: Speech): void {
  if (!manner.hasMore) floor?.answer?.keeps(speech, since, manner)
}

/** The customer may be about to answer what no model has written. */
function remember(to: Recipient & Manner, content: AnyMessageContent): void {
  const { instanceId, chatId, floor, isNews, once, isAnswer } = to
  const words = wordsOf(content) || to.words || ''
  shopSaid(to, words, { ...to, isAnswer: isAnswer ?? once === undefined })
  if (!to.isAside) rememberWords(to, 'shop', words, to.goesOn ? 'goesOn' : floor ? undefined : 'unasked')
  // "Quero esse" may mean the picture that came behind an offer.
  const message = words || ('fileName' in content && content.fileName) || to.fileName
  if (message && (isNews ?? !floor)) registerMessageOnHistory({ instanceId, chatId, message })
}

const wordsOf = (content: AnyMessageContent) =>
  ('text' in content && content.text) || ('caption' in content && content.caption)

function isHeldBack(to: Recipient & Manner): boolean {
  if (to.evenIfTakenOver || !isWithPerson(to, to.since)) return false
  console.log(`🙋 A conversa ${to.chatId} está com uma pessoa: nada é enviado`)
  return true
}
