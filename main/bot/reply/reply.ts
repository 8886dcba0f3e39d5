import { note } from '../chat/index.ts'
import { apologyFor } from '../llm/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { answerTo } from './answer.ts'
import { fixedAnswers } from './fixed-answers.ts'

/** Answers with the account's engine, in writing or by voice, and apologises once for all that gets no answer. */
export const reply: Stage = async turn => {
  const fixed = await fixedAnswers(turn)
  const msgs = turn.heard.map(({ msg }) => msg).filter(msg => !fixed.has(msg))
  const byVoice = isSpoken(turn)
  const { answer, gap } = await answerTo(turn, msgs, byVoice)
  if (answer) await (byVoice ? turn.speak(answer, turn.msg.key.id) : turn.answer(answer))
  const apology = gap && apologyFor(turn.instanceId, gap.failure, gap.of)
  let hasSpoken = false
  for (const text of new Set([...fixed.values(), apology])) if (text && (await turn.say(text))) hasSpoken = true
  // An apology is no answer: the customer goes on waiting.
  if (gap && !answer) {
    // With the first word that goes out, the model is told of his.
    if (!hasSpoken) note(turn, 'customer', turn.typedText)
    throw gap.failure
  }
  return true
}

/** Whether the owner wants the answer spoken: always, or only to a turn that begins with a voice note. */
function isSpoken({ heard, settings }: Turn): boolean {
  if (settings.RESPONDER_AUDIO_POR_VOZ !== 'habilitada') return false
  return settings.RESPONDER_APENAS_AUDIO_COM_AUDIO === 'desabilitada' || heard[0]!.isVoiceNote === true
}
