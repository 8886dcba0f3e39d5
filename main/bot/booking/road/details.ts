import type { ClientDetail } from '../../../../shared/settings.ts'
import type { Outcome } from '../../dialogue/index.ts'
import type { Visit } from '../calendar.ts'
import type { Booking, Etapa } from '../types.ts'
import { worded } from '../wording.ts'

/** What a shop may want to know of a customer, in the order in which it is asked; labels for where the owner gives none. */
const details: { key: ClientDetail; etapa: Etapa; label: string }[] = [
  { key: 'nome', etapa: 'campo-nome', label: 'nome' },
  { key: 'empresa', etapa: 'campo-empresa', label: 'nome da empresa' },
  { key: 'assunto', etapa: 'campo-assunto', label: 'assunto' },
  { key: 'email_cliente', etapa: 'campo-email', label: 'e-mail' },
]

export const labelOf = ({ settings }: Visit, asked: ClientDetail): string =>
  settings.NOME_CAMPOS?.[asked] || details.find(({ key }) => key === asked)!.label

/** Asks for the next detail that the owner wants, or whether there is something to add. */
export async function nextQuestion(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, settings } = visit
  const next = details.find(({ key }) => settings.CAMPOS?.[key] && !booking.dadosCliente[key])
  const question = next ? calendar.sentences.askDetail(labelOf(visit, next.key)) : calendar.sentences.askNote()
  return { next: { ...booking, etapa: next?.etapa ?? 'observacao' }, says: await worded(visit, question) }
}
