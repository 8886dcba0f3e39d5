import { asTypedIn, normalizePhoneNumber, withoutWrongCountry } from '../../../shared/phone-numbers.ts'
import { DAY_MS } from '../../../shared/units.ts'
import type { WaSession } from '../../../shared/whatsapp.ts'
import { after, delay, persist } from '../../timing.ts'
import { ChatMap, type Line, lineOf } from '../chat/index.ts'

// Nobody outside knows what WhatsApp puts up with, but thousands of look-ups in a row have cost accounts their number.
const NUMBERS_PER_REQUEST = 50
const PAUSE_MS = 10_000
const PAUSES_AFTER_REFUSALS_MS = [60_000, 120_000, 180_000, 240_000]

/** What WhatsApp has said within a day: the number under which somebody has his account; an empty one where he has none. */
const known = new ChatMap<string>(Infinity)

/**
 * The numbers that have an account, each once and as WhatsApp writes it. Thousands take a while, and `tell` hears how many
 * are done. A line that breaks on the way holds it up; without one at the start it raises.
 */
export async function accountsOf(
  instanceId: string,
  numbers: string[],
  tell?: (done: number, total: number) => void,
): Promise<string[]> {
  const line = lineOf(instanceId)
  const wanted = new Map(numbers.map(number => [normalizePhoneNumber(number), number]))
  const answers = new Map([...wanted.keys()].map(key => [key, known.get({ instanceId, chatId: key })]))
  const unknown = [...wanted.keys()].filter(key => answers.get(key) === undefined)
  if (unknown.length > 0 && !line.session) throw new Error('O WhatsApp não está conectado')
  for (let asked = 0; asked < unknown.length; asked += NUMBERS_PER_REQUEST) {
    tell?.(wanted.size - unknown.length + asked, wanted.size)
    const keys = unknown.slice(asked, asked + NUMBERS_PER_REQUEST)
    const accounts = await inTurn(line, () =>
      lookUp(
        line,
        keys.map(key => wanted.get(key)!),
      ),
    )
    for (const key of keys) answers.set(key, accounts.get(key) ?? '')
    remember(instanceId, new Map(keys.map(key => [key, answers.get(key)!])))
  }
  tell?.(wanted.size, wanted.size)
  return [...answers.values()].flatMap(account => account || [])
}

function remember(instanceId: string, answers: Map<string, string>): void {
  for (const [key, account] of answers) known.set({ instanceId, chatId: key }, account)
  after(DAY_MS, () => {
    for (const key of answers.keys()) known.delete({ instanceId, chatId: key })
  })
}

/** When each account may ask again. */
const pauses = new WeakMap<Line, Promise<void>>()

/** An account's requests go out one by one, with pauses between them. A single number waits for no whole list. */
function inTurn<T>(line: Line, request: () => Promise<T>): Promise<T> {
  const answer = (pauses.get(line) ?? Promise.resolve()).then(request)
  const pause = () => delay(PAUSE_MS)
  pauses.set(line, answer.then(pause, pause))
  return answer
}

/** The accounts behind some numbers, by the form in which numbers are compared. WhatsApp leaves out who has none. */
async function lookUp(line: Line, numbers: string[]): Promise<Map<string, string>> {
  const accounts = await persist(
    () => line.through(session => ask(session, numbers)),
    PAUSES_AFTER_REFUSALS_MS,
    isTooFast,
  )
  return new Map(accounts.map(account => [normalizePhoneNumber(account), account]))
}

const isTooFast = (error: unknown): boolean => (error as { data?: unknown }).data === 429

async function ask(session: WaSession, numbers: string[]): Promise<string[]> {
  const own = session.user?.id.replace(/[:@].*/, '') ?? ''
  const forms = numbers.map(number => asTypedIn(own, number)).flatMap(number => [number, withoutWrongCountry(number)])
  const answer = await session.onWhatsApp(...new Set(forms))
  if (!answer) throw new Error('O WhatsApp não respondeu à verificação de números')
  return answer.filter(({ exists }) => exists).map(({ jid }) => jid.replace(/[:@].*/, ''))
}
