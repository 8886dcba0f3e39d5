import type { ClientDetail } from '../../../../shared/settings.ts'
import type { Visit } from '../calendar.ts'

// What the note of an appointment says. The shop reads it at Tavrel, and lists of appointments take their titles from it,
// also where Tavrel's own page wrote it.

const details: { key: ClientDetail; before: string }[] = [
  { key: 'nome', before: '\n\n' },
  { key: 'empresa', before: '\n' },
  { key: 'assunto', before: '\n' },
  { key: 'email_cliente', before: '\n' },
]

export function noteOf({ booking, settings }: Visit): string {
  const { dadosCliente, observação } = booking
  const { NOME_CAMPOS, NOME_PADRAO_AGENDAMENTO } = settings
  // The label in small letters ends the title, which would else take the details in.
  const header = observação
    ? `\n  Observação: ${observação}\n  Sobre: ${NOME_PADRAO_AGENDAMENTO}\n  assunto: agendado pelo WhatsApp`
    : ''
  const given = details.filter(({ key }) => dadosCliente[key])
  return header + given.map(({ key, before }) => `${before}${NOME_CAMPOS[key]}: ${dadosCliente[key]}`).join('')
}

/** The title that an appointment has, if any: what follows "Sobre:", up to the next label in small letters. */
export function assuntoDoAgendamento(note?: string | null): string {
  const text = (note ?? '').replace(/[\r\n]+/g, ' ').trim()
  const [, subject] = /Sobre:(.*?)(?:nome:|empresa:|assunto:|email_cliente:|$)/s.exec(text) ?? []
  return subject?.trim() ?? ''
}
