import type { FlowRecord } from '../../../shared/settings.ts'
import { after, delay, inBackground } from '../../timing.ts'
import { reportSystem } from '../../whatsapp/notices.ts'
import { type ChatAddress, createQueues } from '../chat/index.ts'
import { type Fault, hostOf, post } from './post.ts'

const inOrder = createQueues()

/** Sends the system behind a flow what concerns a chat, after all that it was sent of it before. Nobody waits for it. */
export function postToFlow({ nome, webhookUrl }: FlowRecord, { instanceId, chatId }: ChatAddress, body: object): void {
  if (!webhookUrl) {
    console.log(`🔀 O fluxo "${nome}" não tem webhook`)
    return
  }
  const name = `webhook do fluxo "${nome}" (${hostOf(webhookUrl)})`
  enqueue({ instanceId, chatId: `${chatId} ${webhookUrl}`, name, webhookUrl, body, sentAt: Date.now() })
}

const enqueue = (letter: Letter): void => void inOrder(letter, () => deliver(letter))

/** Its address is the queue that it waits in. */
interface Letter extends ChatAddress {
  /** For the log. */
  name: string
  webhookUrl: string
  body: object
  /** In milliseconds since 1970. */
  sentAt: number
}

/** Ends when the next letter may follow: a system that keeps one for a while works on it. */
const deliver = (letter: Letter): Promise<void> =>
  new Promise(follows => {
    inBackground(`Envio ao ${letter.name}`, () => sendUntilTaken(letter, follows).finally(follows))
  })

const WORKS_AFTER_MS = 1000
const PAUSES_MS = { first: 2000, longest: 60_000 }
/** A system is back within minutes, or not soon. Whoever has waited longer expects no answer any more. */
const LONGEST_MS = 5 * 60_000

async function sendUntilTaken(letter: Letter, isWorkedOn: () => void): Promise<void> {
  const { name, sentAt } = letter
  let isFollowed = false
  const follows = () => {
    isFollowed = true
    isWorkedOn()
  }
  for (let pauseMs = PAUSES_MS.first; ; pauseMs = Math.min(2 * pauseMs, PAUSES_MS.longest)) {
    const fault = await send(letter, follows)
    if (!fault) return console.log(`🔀 Mensagem enviada ao ${name}`)
    if (!fault.mayPass || Date.now() + pauseMs > sentAt + LONGEST_MS)
      return console.error(`❌ O ${name} não recebeu a mensagem: ${fault.reason}`)
    if (pauseMs === PAUSES_MS.first) console.warn(`⏳ O ${name} ainda não recebeu a mensagem: ${fault.reason}`)
    // The next letter will come back as well, and then stand behind this one.
    if (isFollowed) return enqueue(letter)
    await delay(pauseMs)
  }
}

/** The addresses where nobody was at the last attempt: a silence there does not mean that somebody works. */
const deserted = new Set<string>()

async function send({ instanceId, webhookUrl, body }: Letter, isWorkedOn: () => void): Promise<Fault | undefined> {
  const working = deserted.has(webhookUrl) ? undefined : after(WORKS_AFTER_MS, isWorkedOn)
  const fault = await post(webhookUrl, body)
  working?.cancel()
  if (fault?.mayPass) deserted.add(webhookUrl)
  else deserted.delete(webhookUrl)
  reportSystem(instanceId, webhookUrl, !fault)
  return fault
}
