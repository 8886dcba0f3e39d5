import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import {
  type ChatAddress,
  registerMessageOnHistory,
  registerWordsOnHistory,
  takeEarlierWords,
  takeHistory,
} from '../chat/index.ts'
import { isPassword } from '../dialogue/index.ts'
import { engineNamed } from '../llm/index.ts'
import { isRecording, isShown, typedIn, unknownFile } from '../media/index.ts'
import type { Arrival } from './arrival.ts'
import { asExchange, corrected, leftToPerson, shopWrote, unanswered } from './texts.ts'

/** What a model is told of a message that it was not given. */
const wordsForModel = (msg: WaMessage): string =>
  [typedIn(msg), isShown(msg) || isRecording(msg) ? unknownFile : ''].filter(Boolean).join('\n')

/** The assistant that goes on after a person has to know what he and the customer have agreed on. */
export function tellLater(
  { instanceId, chatId, msg }: Pick<Arrival, 'instanceId' | 'chatId' | 'msg'>,
  heard = '',
): void {
  const chat = { instanceId, chatId }
  const words = heard || wordsForModel(msg)
  if (!words || isPassword(chat, words)) return
  if (!msg.key.fromMe) registerWordsOnHistory(chat, words)
  registerMessageOnHistory({ ...chat, message: msg.key.fromMe ? words : leftToPerson })
}

/** The answer to the next message has to fit what the customer has made of an earlier one. */
export function tellCorrected({ instanceId, chatId }: ChatAddress, words: string): void {
  registerWordsOnHistory({ instanceId, chatId }, `${corrected}\n${words}`)
  registerMessageOnHistory({ instanceId, chatId, message: unanswered })
}

/** "Quero!" may answer what the shop has written without the model, or what was said before the computer was off. */
export function tellHistory({ instanceId, chatId }: ChatAddress): void {
  const record = settings.get(instanceId)!
  const { rememberExchange } = engineNamed(record.AI_SELECTED)
  if (!rememberExchange) return
  const earlier = takeEarlierWords({ instanceId, chatId })
  if (earlier.length > 0) rememberExchange({ ...asExchange(earlier, record), chatId, instanceId })
  for (const { said, answer } of takeHistory({ instanceId, chatId })) {
    rememberExchange({ said: said || shopWrote(record), answer, chatId, instanceId })
  }
}
