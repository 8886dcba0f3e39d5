import type { OpenAI } from 'openai'
import { pdfReaders } from '../../../../shared/models.ts'
import { pictureAddress } from '../../util/index.ts'
import type { ChatMessage, SeenFile } from '../engine.ts'
import { instructionsForPicture, isSeen, promptWithFiles } from '../file-reply.ts'
import { getContextConfig, look } from './service.ts'

/** A message with files, as the next entry of a conversation. */
export function inputWithFiles(message: ChatMessage, said: string): OpenAI.Responses.ResponseInput {
  const { instanceId, files = [] } = message
  const { DEFAULT_MODEL: model } = getContextConfig(instanceId)
  if (files.some(({ kind }) => kind === 'pdf') && !pdfReaders.some(name => model.includes(name))) {
    console.warn(`⚠️ O modelo ${model} pode não ler arquivos PDF. Recomendados: ${pdfReaders.join(', ')}`)
  }
  const text = promptWithFiles(message, said)
  return [{ role: 'user', content: [...files.filter(isSeen).map(asInput), { type: 'input_text', text }] }]
}

const asInput = ({ kind, name, content }: SeenFile): OpenAI.Responses.ResponseInputContent =>
  kind === 'pdf'
    ? { type: 'input_file', filename: name, file_data: `data:application/pdf;base64,${content.toString('base64')}` }
    : { type: 'input_image', image_url: pictureAddress(content), detail: 'auto' }

export const transcriptionImageOpenAITREINAMENTOIA = (picture: { content: Buffer; instanceId: string }) =>
  look(picture.instanceId, picture.content, instructionsForPicture(picture.instanceId))
