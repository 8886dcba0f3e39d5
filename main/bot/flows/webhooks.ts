import type { FlowRecord } from '../../../shared/settings.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { delay, inBackground } from '../../timing.ts'
import { reportSystem } from '../../whatsapp/status.ts'
import { type ChatAddress, createQueues } from '../chat/index.ts'
import { hostOf, post } from './post.ts'

const inOrder = createQueues()

/** What a flow's system is to get. Its address is the queue that it waits in. */
interface Letter extends ChatAddress {
  /** For the log. */
  name: string
  webhookUrl: string
  body: object
  /** In milliseconds since 1970. */
  sentAt: number
}

/** Sends the system behind a flow what concerns a chat, after all that it was sent of it before. Nobody waits for it. */
export function postToFlow({ nome, webhookUrl }: FlowRecord, { instanceId, chatId }: ChatAddress, body: object): void {
  if (!webhookUrl) {
    console.log(`🔀 O fluxo "${nome}" não tem webhook`)
    return
  }
  const name = `webhook do fluxo "${nome}" (${hostOf(webhookUrl)})`
  enqueue({ instanceId, chatId: `${chatId} ${webhookUrl}`, name, webhookUrl, body, sentAt: now() })
}

const enqueue = (letter: Letter): void =>
  inBackground(`Envio ao ${letter.name}`, () => inOrder(letter, () => deliver(letter)))

const WORKS_AFTER_MS = 1000
const PAUSES_MS = { first: 2000, longest: MINUTE_MS }

/** The addresses where nobody was at the last attempt: a silence there does not mean that somebody works. */
const deserted = new Set<string>()

/** Sends a letter until it is taken or given up. The next one follows sooner where a system keeps this one for a while. */
async function deliver(letter: Letter): Promise<void> {
  for (let pauseMs = PAUSES_MS.first; ; pauseMs = Math.min(2 * pauseMs, PAUSES_MS.longest)) {
    const mayBeAtWork = !deserted.has(letter.webhookUrl)
    const attempt = send(letter, pauseMs)
    if (mayBeAtWork && (await Promise.race([attempt, delay(WORKS_AFTER_MS)])) === undefined) {
      // Should it come back after all, the next one will as well, and then stand before it.
      void attempt.then(isToRepeat => isToRepeat && enqueue(letter))
      return
    }
    const isToRepeat = await attempt
    if (!isToRepeat) return
    await delay(pauseMs)
  }
}

/** A system is back within minutes, or not soon. Whoever has waited longer expects no answer any more. */
const LONGEST_MS = 5 * MINUTE_MS

/** Gives whether the letter is to be sent again after a pause. */
async function send({ instanceId, name, webhookUrl, body, sentAt }: Letter, pauseMs: number): Promise<boolean> {
  const fault = await post(webhookUrl, body)
  reportSystem(instanceId, webhookUrl, !fault)
  if (fault?.mayPass) deserted.add(webhookUrl)
  else deserted.delete(webhookUrl)
  const isToRepeat = fault?.mayPass === true && now() + pauseMs <= sentAt + LONGEST_MS
  if (!fault) console.log(`🔀 Mensagem enviada ao ${name}`)
  else if (!isToRepeat) console.error(`❌ O ${name} não recebeu a mensagem: ${fault.reason}`)
  else if (pauseMs === PAUSES_MS.first) console.warn(`⏳ O ${name} ainda não recebeu a mensagem: ${fault.reason}`)
  return isToRepeat
}
