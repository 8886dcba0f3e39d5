import type { ClientDetail } from '../../../../shared/settings.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { apologies } from '../../llm/index.ts'
import { valueGiven } from '../answers.ts'
import type { BookingStep, Visit } from '../calendar.ts'
import type { Booking, Etapa } from '../types.ts'
import { extracted, worded } from '../wording.ts'

/** What a shop may want to know of a customer, in the order in which it is asked; labels for where the owner gives none. */
const details: { key: ClientDetail; etapa: Etapa; label: string }[] = [
  { key: 'nome', etapa: 'campo-nome', label: 'nome' },
  { key: 'empresa', etapa: 'campo-empresa', label: 'nome da empresa' },
  { key: 'assunto', etapa: 'campo-assunto', label: 'assunto' },
  { key: 'email_cliente', etapa: 'campo-email', label: 'e-mail' },
]

const labelOf = ({ instance }: Visit, { key, label }: (typeof details)[number]): string =>
  instance.NOME_CAMPOS?.[key] || label

/** Asks for the next detail that the owner wants, or whether there is something to add. */
export async function nextQuestion(visit: Visit, after?: ClientDetail): Promise<Outcome<Booking>> {
  const { booking, calendar, instance } = visit
  const left = details.slice(details.findIndex(({ key }) => key === after) + 1)
  const next = left.find(({ key }) => instance.CAMPOS?.[key])
  const question = next ? calendar.sentences.askDetail(labelOf(visit, next)) : calendar.sentences.askNote()
  return { next: { ...booking, etapa: next?.etapa ?? 'observacao' }, says: await worded(visit, question) }
}

/** Takes one detail from the customer's words. */
export function detail(key: ClientDetail): BookingStep {
  const asked = details.find(detail => detail.key === key)!
  return async visit => {
    const { booking, turn } = visit
    const value = await extracted(visit, valueGiven(labelOf(visit, asked), turn.typedText.trim()))
    if (!value) return { next: booking, says: apologies.failedAnswer }
    console.log(`${labelOf(visit, asked)} extraído: ${value}`)
    const dadosCliente = { ...booking.dadosCliente, [key]: value }
    return nextQuestion({ ...visit, booking: { ...booking, dadosCliente } }, key)
  }
}
