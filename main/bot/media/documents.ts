import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { completeEngine } from '../llm/index.ts'
import type { MessageTypeResult } from '../turn.ts'
import { isSheet, partOf } from './content.ts'
import { download, whenThereIsRoom } from './download.ts'
import { beginningOf } from './pdf/index.ts'
import { captionOf, fileOf, type Received } from './received.ts'
import { phoneNumbersIn } from './sheets/index.ts'
import { noContacts, otherDocument, sheetFailed, sheetPreview } from './texts.ts'

/** Answers PDF files and spreadsheets. Of any other document the caption counts, and without one it is asked for anew. */
export async function processDocumentMessage(received: Received): Promise<MessageTypeResult | undefined> {
  const { mimetype, fileName } = partOf(received.msg, 'documentMessage')!
  const isPdf = mimetype === 'application/pdf' || /\.pdf$/i.test(fileName ?? '')
  const isRead = isPdf || isSheet(received.msg)
  if (!isRead && captionOf(received.msg)) return undefined
  if (!isRead) return { category: 'document', textContent: '', responseAI: otherDocument }
  const result = isSheet(received.msg) ? { responseAI: await previewSheet(received) } : await answerPdf(received)
  return { category: 'document', textContent: '', ...result }
}

async function answerPdf(received: Received): Promise<Pick<MessageTypeResult, 'responseAI' | 'fileText'>> {
  const file = await fileOf(received)
  const fileName = partOf(received.msg, 'documentMessage')?.fileName || 'document'
  const isRead = settings.get(received.instanceId)!.RESPOSTA_FIXA_PDF !== 'habilitada'
  const [responseAI, fileText] = await Promise.all([
    completeEngine(received.aiSelected).readPdf({ ...file, fileName }),
    isRead ? beginningOf(file.content) : undefined,
  ])
  return { responseAI, fileText }
}

const MOST_SHEET_BYTES = 20 * 2 ** 20

const readSheet = async (msg: WaMessage): Promise<string[]> => phoneNumbersIn(await download(msg, MOST_SHEET_BYTES))

/** The phone numbers in the sheet that somebody has sent, as they are written. */
export const contactsIn = (msg: WaMessage): Promise<string[]> => whenThereIsRoom(msg, () => readSheet(msg))

async function previewSheet({ msg, chatId }: Received): Promise<string> {
  try {
    console.log(`📊 Processando a planilha da conversa ${chatId}`)
    const numbers = await readSheet(msg)
    return numbers.length > 0 ? sheetPreview(numbers) : noContacts
  } catch (error) {
    console.error('❌ Erro ao processar o arquivo Excel:', error)
    return sheetFailed
  }
}
