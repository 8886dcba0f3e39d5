import { pdfReaders } from '../../../../shared/models.ts'
import { settings } from '../../../state.ts'
import type { ReceivedFile } from '../engine.ts'
import { promptForFile, promptForTraining } from '../file-reply.ts'
import { answerNext, openConversation } from './chat.ts'
import { extractResponseText, getContextConfig, look } from './service.ts'

/** Describes a customer's picture to the model that answers the chat. */
export async function transcriptionImageOpenAI({ content, caption, instanceId }: ReceivedFile): Promise<string> {
  const { LANG } = settings.get(instanceId)!
  const description = await look(instanceId, content, `${promptForFile(caption)}\n\nResponda no idioma: ${LANG}`)
  const said = caption && `Junto com a imagem, o cliente enviou este texto: ${caption}`
  return `Responda sobre a imagem recebida, que outro modelo já descreveu para você: ${description}\n${said}\nResponda no idioma: ${LANG}\n`
}

export const transcriptionImageOpenAITREINAMENTOIA = ({
  content,
  instanceId,
}: Pick<ReceivedFile, 'content' | 'instanceId'>) => look(instanceId, content, promptForTraining(instanceId))

/** Answers a PDF within the chat's conversation. */
export async function processPdfWithOpenAI(file: ReceivedFile): Promise<string> {
  const { content, fileName = 'document', caption, instanceId } = file
  const { DEFAULT_MODEL: model } = getContextConfig(instanceId)
  if (!pdfReaders.some(name => model.includes(name))) {
    console.warn(`⚠️ O modelo ${model} pode não ler arquivos PDF. Recomendados: ${pdfReaders.join(', ')}`)
  }
  const instructions = `Analise o conteúdo do arquivo que o usuário enviou.\n\n${promptForFile(caption)}\n\nResponda no idioma ${settings.get(instanceId)!.LANG}.`
  const file_data = `data:application/pdf;base64,${content.toString('base64')}`
  const conversation = openConversation(file)
  const response = await answerNext(instanceId, conversation, {
    input: [
      {
        role: 'user',
        content: [
          { type: 'input_file', filename: fileName, file_data },
          { type: 'input_text', text: conversation.untold + instructions },
        ],
      },
    ],
  })
  return extractResponseText(response)
}
