import { pdfReaders } from '../../../../shared/models.ts'
import { settings } from '../../../state.ts'
import { apologies } from '../apologies.ts'
import type { ReceivedFile } from '../engine.ts'
import { fixedPdfAnswer, promptForFile, promptForTraining } from '../file-reply.ts'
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

export async function processPdfWithOpenAI(file: ReceivedFile): Promise<string> {
  const { fileName, caption, chatId, instanceId } = file
  try {
    console.log(`📄 Processando o PDF "${fileName}" da conversa ${chatId}`)
    console.log('💬 Texto que veio com o arquivo:', caption)
    const fixedAnswer = fixedPdfAnswer(instanceId)
    if (fixedAnswer) return fixedAnswer
    const answer = await readPdf(file)
    console.log(`✅ PDF processado: ${fileName}`)
    return answer
  } catch (error) {
    console.error(`❌ Erro ao processar o PDF "${fileName}":`, error)
    return excuse((error as Error).message)
  }
}

async function readPdf({ content, fileName = 'document', caption, chatId, instanceId }: ReceivedFile): Promise<string> {
  const { DEFAULT_MODEL: model } = getContextConfig(instanceId)
  if (!pdfReaders.some(name => model.includes(name))) {
    console.warn(`⚠️ O modelo ${model} pode não ler arquivos PDF. Recomendados: ${pdfReaders.join(', ')}`)
  }
  const instructions = `Analise o conteúdo do arquivo que o usuário enviou.\n\n${promptForFile(caption)}\n\nResponda no idioma ${settings.get(instanceId)!.LANG}.`
  const file_data = `data:application/pdf;base64,${content.toString('base64')}`
  console.log(`📤 Enviando o PDF para a OpenAI (modelo ${model}, ${file_data.length} caracteres):`, instructions)
  const conversation = openConversation(instanceId, chatId)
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
  console.log('Resposta da OpenAI:', JSON.stringify(response.output, null, 2))
  const answer = extractResponseText(response)?.trim()
  if (!answer) throw new Error('A resposta da OpenAI veio vazia')
  return answer
}

/** What the customer reads, by what the service says. */
function excuse(problem: string): string {
  if (/api key/i.test(problem)) return apologies.pdfKey
  return /quota/i.test(problem) ? apologies.pdfQuota : apologies.pdf
}
