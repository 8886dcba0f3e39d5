import { standardText } from '../../../shared/defaults.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { contactsIn, isPdf, isSheet } from '../media/index.ts'
import type { Turn } from '../turn.ts'
import { sheetPreview } from './texts.ts'

/** The answers that need no model, to lists of contacts and to PDFs, by the message that brought each. */
export async function fixedAnswers(turn: Turn): Promise<Map<WaMessage, string>> {
  const answers = new Map<WaMessage, string>()
  const msgs = turn.heard.map(({ msg }) => msg)
  const toPdf = answerToPdf(turn)
  if (toPdf) for (const pdf of msgs.filter(isPdf)) answers.set(pdf, toPdf)
  // A model reads what the customer wants with a sheet.
  if (turn.text.trim()) return answers
  for (const sheet of msgs.filter(isSheet)) {
    const contacts = await contactsIn(sheet).catch(() => undefined)
    // A sheet that does not open may have held up everybody else's files: no further one is tried.
    if (!contacts) break
    if (contacts.isList) answers.set(sheet, sheetPreview(turn.instanceId, contacts.telephones))
  }
  return answers
}

function answerToPdf({ settings }: Turn): string | undefined {
  if (settings.RESPOSTA_FIXA_PDF !== 'habilitada') return undefined
  return settings.MENSAGEM_RESPOSTA_FIXA_PDF || standardText('MENSAGEM_RESPOSTA_FIXA_PDF', settings.LANG)
}
