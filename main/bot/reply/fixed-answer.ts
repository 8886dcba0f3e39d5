import { standardText } from '../../../shared/defaults.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { isPdf } from '../media/index.ts'
import { callStaff, staffKnow } from '../notices/index.ts'
import type { Turn } from '../turn.ts'
import { textsOf } from './texts.ts'

/** The PDFs of a turn that no model reads, because the owner wants it so. */
export const pdfsForStaff = ({ heard, settings }: Turn): WaMessage[] =>
  settings.RESPOSTA_FIXA_PDF === 'habilitada' ? heard.map(({ msg }) => msg).filter(isPdf) : []

/** Tells the staff of them, and the customer what the owner has written for that. */
export async function leavePdfsToStaff(turn: Turn): Promise<void> {
  if (pdfsForStaff(turn).length === 0) return
  const { MENSAGEM_RESPOSTA_FIXA_PDF, LANG } = turn.settings
  const owes = staffKnow(turn) || (await callStaff(turn, textsOf(turn.instanceId).unreadPdf))
  const text = MENSAGEM_RESPOSTA_FIXA_PDF || standardText('MENSAGEM_RESPOSTA_FIXA_PDF', LANG)
  await turn.answer(text, { owes, isNews: true })
}
