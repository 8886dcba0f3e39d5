import { newSettings } from '../../../shared/defaults.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { completeEngine, engineNamed, patiently, type ReceivedFile } from '../llm/index.ts'
import { isSheet, partOf } from './content.ts'
import { download, whenThereIsRoom } from './download.ts'
import { beginningOf } from './pdf/index.ts'
import { captionOf, fileOf, type MessageTypeResult, type Received } from './received.ts'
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

async function answerPdf(received: Received): Promise<Omit<MessageTypeResult, 'category' | 'textContent'>> {
  const { RESPOSTA_FIXA_PDF, MENSAGEM_RESPOSTA_FIXA_PDF, LANG } = settings.get(received.instanceId)!
  if (RESPOSTA_FIXA_PDF === 'habilitada') {
    const responseAI = MENSAGEM_RESPOSTA_FIXA_PDF || newSettings(LANG).MENSAGEM_RESPOSTA_FIXA_PDF
    return { responseAI, isForStaff: true }
  }
  const fileName = partOf(received.msg, 'documentMessage')?.fileName || 'document'
  const file = { ...(await fileOf(received)), fileName }
  const readPdf = engineNamed(received.aiSelected)?.readPdf ?? readForOthers
  const [responseAI, fileText] = await Promise.all([patiently(() => readPdf(file)), beginningOf(file.content)])
  return { responseAI, fileText }
}

/** OpenAI reads for the engines that cannot; what is wrong with its key says nothing of the account's assistant. */
const readForOthers = (file: ReceivedFile): Promise<string> =>
  completeEngine()
    .readPdf(file)
    .catch(cause => {
      throw new Error('A OpenAI não leu o PDF', { cause })
    })

const MOST_SHEET_BYTES = 20 * 2 ** 20

const readSheet = async (msg: WaMessage): Promise<string[]> => phoneNumbersIn(await download(msg, MOST_SHEET_BYTES))

/** The phone numbers in the sheet that somebody has sent, as they are written. */
export const contactsIn = (msg: WaMessage): Promise<string[]> => whenThereIsRoom(msg, () => readSheet(msg))

async function previewSheet({ msg }: Received): Promise<string> {
  try {
    const numbers = await readSheet(msg)
    return numbers.length > 0 ? sheetPreview(numbers) : noContacts
  } catch (error) {
    console.error('❌ Erro ao processar o arquivo Excel:', error)
    return sheetFailed
  }
}
