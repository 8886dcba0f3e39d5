import { standardText } from '../../../shared/defaults.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { contactsIn, isPdf, isSheet } from '../media/index.ts'
import type { Turn } from '../turn.ts'
import { sheetPreview } from './texts.ts'

/** The answers that need no model, to sheets of contacts and to PDFs, by the message that brought each. */
export async function fixedAnswers(turn: Turn): Promise<Map<WaMessage, string>> {
  const answers = new Map<WaMessage, string>()
  for (const { msg } of turn.heard) {
    const text = isSheet(msg) ? await answerToSheet(turn, msg) : isPdf(msg) ? answerToPdf(turn) : undefined
    if (text) answers.set(msg, text)
  }
  return answers
}

/** A sheet without contacts, or one that cannot be read, is a document like any other. */
async function answerToSheet({ instanceId }: Turn, sheet: WaMessage): Promise<string | undefined> {
  const numbers = await contactsIn(sheet).catch(() => [])
  return numbers.length > 0 ? sheetPreview(instanceId, numbers) : undefined
}

function answerToPdf({ settings }: Turn): string | undefined {
  if (settings.RESPOSTA_FIXA_PDF !== 'habilitada') return undefined
  return settings.MENSAGEM_RESPOSTA_FIXA_PDF || standardText('MENSAGEM_RESPOSTA_FIXA_PDF', settings.LANG)
}
