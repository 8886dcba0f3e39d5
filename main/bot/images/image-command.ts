import { type Engine, engineNamed } from '../llm/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { COMMAND, caption, drawing, failed, onlyWithGemini, usage } from './texts.ts'

/** Draws what a customer describes after the command word, where the chat's engine can draw. */
export const imageCommand: Stage = async turn => {
  if (!turn.text.trim().startsWith(COMMAND)) return false
  const prompt = turn.typedText.trim().slice(COMMAND.length).trim()
  const draw = engineNamed(turn.AI_SELECTED)?.drawImage
  if (!prompt) await turn.say(usage)
  else if (!draw) await turn.say(onlyWithGemini)
  else await sendPicture(turn, prompt, draw)
  return true
}

async function sendPicture(turn: Turn, prompt: string, draw: NonNullable<Engine['drawImage']>): Promise<void> {
  const { chatId, instanceId } = turn
  try {
    await turn.say(drawing)
    const image = await draw({ prompt, instanceId })
    if (await turn.send({ image, caption: caption(prompt) })) console.log(`🖼️ Imagem enviada para ${chatId}`)
  } catch (error) {
    console.error('❌ Erro ao gerar a imagem:', error)
    await turn.say(failed)
  }
}
