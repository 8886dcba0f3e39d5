import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { delay, inBackground } from '../../timing.ts'
import { askedBy, ChatMap, hasMessages, isWithPerson, silence, waitsForModel } from '../chat/index.ts'
import { type Chat, chat } from '../sending/index.ts'
import { silentTurn, type Turn } from '../turn.ts'
import { afterFailure } from './hearing.ts'
import type { Outcome, Progress, Script } from './script.ts'

/** Waits for customers' answers to a dialogue. What comes of their silence leads it on. */
export function patience<P extends Progress>(
  script: Script<P>,
  leadsOn: (turn: Turn, outcome: Outcome<P>) => Promise<void>,
) {
  const { chats, patienceMs = 0, inSilence } = script
  const patienceAt = (progress: P): number => (typeof patienceMs === 'function' ? patienceMs(progress) : patienceMs)
  /** The latest wait for each customer. */
  const waits = new ChatMap<object>()

  const waitsFor = (to: Chat | Turn, progress: P): void =>
    inBackground(`A espera por ${to.chatId} (${progress.etapa}) falhou`, () => hearsSilence(to, progress))

  async function hearsSilence(to: Chat | Turn, progress: P): Promise<void> {
    const milliseconds = patienceAt(progress)
    if (!milliseconds) return
    const wait = {}
    waits.set(to, wait)
    const isAwaited = () => waits.get(to) === wait && chats.get(to) === progress
    await silence(to, milliseconds, isAwaited)
    const turnNow = () => silentTurn(chat(to.instanceId, to.chatId), 'heard' in to ? to.chatName : undefined)
    if (isAwaited() && waitsForModel(to)) await script.whileUnread?.(turnNow())
    // Who has answered is not silent. Patience that shrinks, as that for an appointment about to begin, ends all the same.
    while (isAwaited() && waitsForModel(to) && patienceAt(progress) >= milliseconds) await delay(MINUTE_MS)
    if (!isAwaited() || hasMessages(to)) return
    chats.leaves(to)
    if (!inSilence || isWithPerson(to)) return
    const turn = turnNow()
    const outcome = await inSilence(turn, progress).catch(error => afterFailure(script, turn, progress, error))
    if (outcome && chats.latest(to) === progress) await leadsOn(turn, outcome)
  }

  /** Waits on where the last process has asked a moment ago. */
  function resumes(instanceId: string): void {
    for (const [chatId, progress] of chats.allLatest(instanceId)) {
      const to = chat(instanceId, chatId)
      if (now() - askedBy(to, chats.name) > patienceAt(progress)) continue
      chats.set(to, progress)
      waitsFor(to, progress)
    }
  }

  return { waitsFor, stopsWaiting: (turn: Chat): void => waits.delete(turn), resumes }
}
