/*
 * Answers a message that begins with the command word by a picture, or by a text that says why
 * there is none. The checks come before the drawing, so an empty or impossible order costs no
 * request.
 */
import { type Engine, engineNamed, patience, within } from '../llm/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { COMMAND, textsOf } from './texts.ts'

/** Draws what a customer describes after the command word, where the chat's engine can draw. */
export const imageCommand: Stage = turn => turn.text.trim().startsWith(COMMAND) && obeys(turn)

/**
 * True also after a failure, as the customer has had his answer by then.
 */
async function obeys(turn: Turn): Promise<true> {
  // Cut from the typed text, which keeps the customer's capitals for prompt and caption.
  const prompt = turn.typedText.trim().slice(COMMAND.length).trim()
  const draw = engineNamed(turn.settings.AI_SELECTED).drawImage
  const texts = textsOf(turn.instanceId)
  if (!prompt) await turn.say(texts.usage)
  else if (!draw) await turn.say(texts.onlyWithGemini)
  else await sendPicture(turn, prompt, draw)
  return true
}

async function sendPicture(turn: Turn, prompt: string, draw: NonNullable<Engine['drawImage']>): Promise<void> {
  const { chatId, instanceId } = turn
  const texts = textsOf(instanceId)
  try {
    await turn.say(texts.drawing)
    const image = await within(patience.usual, () => draw({ prompt, instanceId }))
    const caption = texts.caption(prompt)
    if (await turn.send({ image, caption }, caption)) console.log(`🖼️ Imagem enviada para ${chatId}`)
  } catch (error) {
    // The error's details stay in the log; the customer gets a fixed apology.
    console.error('❌ Erro ao gerar a imagem:', error)
    await turn.say(texts.failed)
  }
}
