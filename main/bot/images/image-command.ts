import { openLine, renewed } from '../chat/index.ts'
import { type Engine, engineNamed } from '../llm/index.ts'
import { sendMessage } from '../sending/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { COMMAND, caption, drawing, failed, onlyWithGemini, usage } from './texts.ts'

/** Draws what a customer describes after the command word, where the chat's engine can draw. */
export const imageCommand: Stage = async turn => {
  if (!turn.text.trim().startsWith(COMMAND)) return false
  const prompt = turn.typedText.trim().slice(COMMAND.length).trim()
  const draw = engineNamed(turn.AI_SELECTED)?.drawImage
  if (!prompt) await say(turn, usage)
  else if (!draw) await say(turn, onlyWithGemini)
  else await sendPicture(turn, prompt, draw)
  return true
}

async function sendPicture(turn: Turn, prompt: string, draw: NonNullable<Engine['drawImage']>): Promise<void> {
  const { chatId, instanceId, sock } = turn
  try {
    await say(turn, drawing)
    const image = await draw({ prompt, instanceId })
    await openLine(instanceId)
    await renewed(sock, instanceId).sendMessage(chatId, { image, caption: caption(prompt) })
    console.log(`🖼️ Imagem enviada para ${chatId}`)
  } catch (error) {
    console.error('❌ Erro ao gerar a imagem:', error)
    await say(turn, failed(error instanceof Error ? error.message : String(error)))
  }
}

/** The customer asked for it: a take-over by the owner does not hold these texts back. */
const say = ({ chatId, sock, instanceId }: Turn, messageToSend: string) =>
  sendMessage({ chatId, sock, messageToSend, instanceId })
