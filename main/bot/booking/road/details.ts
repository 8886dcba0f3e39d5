import type { ClientDetail, InstanceSettings } from '../../../../shared/settings.ts'
import type { Outcome } from '../../dialogue/index.ts'
import type { Visit } from '../calendar.ts'
import type { Booking, Etapa } from '../types.ts'
import { noted, worded } from '../wording.ts'
import { books } from './books.ts'
import { asksHour } from './hours.ts'
import { slotIn } from './refusal.ts'

/** What a shop may want to know of a customer, in the order in which it is asked; labels for where the owner gives none. */
const details: { key: ClientDetail; etapa: Etapa; label: string }[] = [
  { key: 'nome', etapa: 'campo-nome', label: 'nome' },
  { key: 'empresa', etapa: 'campo-empresa', label: 'nome da empresa' },
  { key: 'assunto', etapa: 'campo-assunto', label: 'assunto' },
  { key: 'email_cliente', etapa: 'campo-email', label: 'e-mail' },
]

export const labelOf = ({ NOME_CAMPOS }: InstanceSettings, asked: ClientDetail): string =>
  NOME_CAMPOS?.[asked] || details.find(({ key }) => key === asked)!.label

/** What a customer has told of himself before, as far as the shop asks for just that: its "Nome" may be a dog's. */
export function detailsTold(settings: InstanceSettings, name: string, email: string): Booking['dadosCliente'] {
  const isAsked = (key: ClientDetail, label: RegExp) => settings.CAMPOS?.[key] && label.test(labelOf(settings, key))
  return {
    ...(isAsked('nome', /^(nome|name|nombre)( completo)?$/i) && { nome: name }),
    ...(isAsked('email_cliente', /^(e-?mail|correo electrónico)$/i) && { email_cliente: email }),
  }
}

/**
 * Asks for the next detail that the owner wants, then whether there is something to add. Who has answered all of that and had
 * to choose another hour has his appointment. `heard` says how the customer has been understood; with the last question he
 * reads it in any case, since silence books.
 */
export async function nextQuestion(visit: Visit, heard = ''): Promise<Outcome<Booking>> {
  const { booking, settings } = visit
  const next = details.find(({ key }) => settings.CAMPOS?.[key] && booking.dadosCliente[key] === undefined)
  if (!next && booking.observação !== undefined) return books(visit)
  // Who has taken his time over his name may have let the hour pass.
  if (!next && Date.parse(slotIn(visit).dataInicio) < Date.now()) return asksHour(visit, 'taken', booking.hora)
  const asked = next
    ? [worded(visit, 'askDetail', labelOf(settings, next.key))]
    : [worded(visit, 'askNote'), worded(visit, 'noteIsOptional')]
  const understood = next ? heard : noted(visit, booking.data, booking.hora)
  return {
    next: { ...booking, etapa: next?.etapa ?? 'observacao' },
    says: [understood, ...(await Promise.all(asked))].join('\n\n').trim(),
  }
}
