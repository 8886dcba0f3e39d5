import type { WaMessage } from '../../../shared/whatsapp.ts'
import { getTextFromMessage, partOf } from './content.ts'

const kinds = [
  ['imageMessage', '[imagem]'],
  ['videoMessage', '[vídeo]'],
  ['audioMessage', '[áudio]'],
  ['documentMessage', '[documento]'],
  ['locationMessage', '[localização]'],
  ['liveLocationMessage', '[localização]'],
] as const

/** What was said, a line for each message; one without words is named by its kind. */
export const transcriptOf = (messages: WaMessage[]): string[] => messages.map(lineOf)

function lineOf(message: WaMessage): string {
  const caption = partOf(message, 'imageMessage')?.caption || partOf(message, 'videoMessage')?.caption
  const [, kind] = kinds.find(([part]) => partOf(message, part)) ?? []
  return getTextFromMessage(message) || caption || kind || '[mensagem]'
}
