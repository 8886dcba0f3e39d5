import type { WaMessage, WaSession } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { inBackground } from '../../timing.ts'
import { messageFrom } from '../../whatsapp/client/index.ts'
import { allTakenIn, allUnsaid, LONGEST_WAIT_MS, lineOf, seenTo, type TakenIn, type Unsaid } from '../chat/index.ts'
import { repeatQuestion, resumeDialogues } from '../dialogue/index.ts'
import { chat, finish } from '../sending/index.ts'
import { forget, handleMessagesUpsert, remember } from './router.ts'
import { answerTo } from './turns.ts'

/** A message that so many processes did not survive is left to the owner. */
const MOST_TIMES = 3

/**
 * Takes up what the last process has left open. The function that comes back goes on with it: with the answers that were cut
 * off, then with what nobody has seen to. After a longer pause all of it is the owner's, whose phone shows it as unread.
 */
export function resumption(instanceId: string, isLate: boolean): (sock: WaSession, since: number) => Promise<void> {
  if (!isLate) resumeDialogues(instanceId)
  const messages = allTakenIn(instanceId)
  const isOpen = ({ ids }: Unsaid) => messages.some(({ msg }) => isAmong(ids, msg))
  const unsaid = isLate ? [] : allUnsaid(instanceId).filter(isOpen)
  const {
    answered = [],
    harmful = [],
    passwords = [],
    again = [],
  } = Object.groupBy(messages, ({ msg, times, isPassword }) => {
    if (unsaid.some(({ ids }) => isAmong(ids, msg))) return 'answered'
    if (times >= MOST_TIMES) return 'harmful'
    return isPassword && !isLate ? 'passwords' : 'again'
  })
  seenTo(instanceId, harmful)
  for (const message of again) forget(message)
  // WhatsApp delivers them once more where a dead line has swallowed that they had arrived.
  for (const message of [...answered, ...passwords]) remember(message)

  return async (sock, since) => {
    if (messages.length === 0) return
    console.log(`🔁 [${instanceId}] De antes da interrupção: ${unsaid.length} respostas, ${again.length} mensagens`)
    for (const answer of unsaid) inBackground(`Resto da resposta a ${answer.chatId}`, () => goOn(instanceId, answer))
    for (const message of passwords) inBackground('Pedido de senha', () => asksAgain(instanceId, message))
    const restored = await Promise.all(again.map(({ msg }) => messageFrom(msg)))
    // Some have waited for a model for long.
    const latest = Math.max(since, sock.now() - LONGEST_WAIT_MS)
    handleMessagesUpsert({ sock, instanceId, messagesUpsert: { type: 'append', messages: restored }, since: latest })
  }
}

const isAmong = (ids: string[], { key }: WaMessage): boolean => ids.includes(key.id!)

const asksAgain = (instanceId: string, message: TakenIn): Promise<void> =>
  answerTo({ instanceId, chatId: message.chatId }, [message], floor =>
    repeatQuestion(chat(instanceId, message.chatId, now(), floor)),
  )

async function goOn(instanceId: string, answer: Unsaid): Promise<void> {
  const { chatId, ids } = answer
  const messages = ids.map(id => ({ msg: { key: { id, remoteJid: chatId } } }))
  await answerTo({ instanceId, chatId }, messages, async floor => {
    // Whatever else the chat wants has to wait for its end.
    await floor.whenFree()
    await lineOf(instanceId).whenRead()
    await finish(instanceId, floor, answer)
  })
}
