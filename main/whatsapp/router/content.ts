import type { InstanceSettings } from '../../../shared/settings.ts'
import { chatsAtWork } from '../../bot/chat/index.ts'
import { type Engine, engineNamed } from '../../bot/llm/index.ts'
import { processMessageType, processNonTextMessage } from '../../bot/media/index.ts'
import { sendAudioWithAI, sendMessage, sendSplitMessages } from '../../bot/sending/index.ts'
import type { BufferedMessage, MessageCategory, MessageTypeResult } from '../../bot/turn.ts'
import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import type { Arrival } from './arrival.ts'
import { createQueues } from './queues.ts'
import { awaitTurn } from './turns.ts'

/** A large file takes minutes; what the customer writes meanwhile waits this long for it. */
const PATIENCE_MS = 10_000
const inOrder = createQueues(PATIENCE_MS)

/** Finds out what a message says while the chat's next message is already on its way. */
export function readContent(arrival: Arrival): boolean {
  inBackground(`A mensagem ${arrival.msg.key.id} não pôde ser lida`, () => inOrder(arrival, () => read(arrival)))
  return true
}

async function read(arrival: Arrival): Promise<void> {
  const { chatId, instanceId, sock, msg, AI_SELECTED: aiSelected } = arrival
  if (await processNonTextMessage({ msg, sock, chatId, instanceId })) return
  const engine = engineNamed(aiSelected)
  await engine?.openSession?.(instanceId, chatId)
  const result = await processMessageType({ msg, aiSelected, instanceId, chatId })
  if (!result?.textContent) console.log(`📭 Nada a responder na mensagem de ${chatId}`)
  else if (result.responseAI) await answerAtOnce(arrival, result.responseAI, result.category, engine)
  else awaitTurn(arrival, contentForTurn(result, engine, settings.get(instanceId)!))
}

type VoiceSettings = Pick<InstanceSettings, 'OPENAI_KEY' | 'OPENAI_ASSISTANT'>

/** An engine without a voice borrows OpenAI's, where the owner has set it up; only older settings hold an assistant. */
const lendsVoice = ({ OPENAI_KEY, OPENAI_ASSISTANT }: VoiceSettings) => OPENAI_KEY !== '' && OPENAI_ASSISTANT !== ''

/** A voice note that is answered by voice stays a voice note. */
export function contentForTurn(
  result: MessageTypeResult,
  engine: Pick<Engine, 'speak'> | undefined,
  wishes: VoiceSettings & Pick<InstanceSettings, 'RESPONDER_APENAS_AUDIO_COM_AUDIO'>,
): BufferedMessage {
  const borrowsVoice = lendsVoice(wishes) && wishes.RESPONDER_APENAS_AUDIO_COM_AUDIO === 'habilitada'
  const hasVoice = engine?.speak !== undefined || borrowsVoice
  return result.category === 'audio' && hasVoice ? result : result.textContent
}

async function answerAtOnce(
  { chatId, instanceId, sock, msg }: Arrival,
  answer: string,
  category: MessageCategory,
  engine: Engine | undefined,
): Promise<void> {
  const instance = settings.get(instanceId)!
  const { activeChatId } = chatsAtWork(instanceId)
  if (category !== 'image' || !engine?.image?.answersWhole) {
    await sendSplitMessages({ chatId, answer, sock, activeChatId, instanceId })
  } else if (instance.RESPONDER_AUDIO_POR_VOZ === 'habilitada' && lendsVoice(instance)) {
    await sendAudioWithAI({ chatId, messageId: msg.key.id, instanceId, sock, answer })
  } else {
    await sendMessage({ chatId, messageToSend: answer, sock, instanceId })
  }
}
