import { clientDetails } from '../types.ts'
import type { Visit } from '../visit.ts'

// The shop reads an appointment's note at Tavrel. Lists of appointments take their titles from it, also where Tavrel's
// own page wrote it.

export function noteOf({ booking, settings }: Visit): string {
  const { dadosCliente, observação } = booking
  const { NOME_CAMPOS, NOME_PADRAO_AGENDAMENTO } = settings
  // The label in small letters ends the title, which would else take the details in.
  const header = observação
    ? `\n  Observação: ${observação}\n  Sobre: ${NOME_PADRAO_AGENDAMENTO}\n  assunto: agendado pelo WhatsApp`
    : ''
  const given = clientDetails.filter(key => dadosCliente[key])
  const lines = given.map(key => `${key === 'nome' ? '\n\n' : '\n'}${NOME_CAMPOS[key]}: ${dadosCliente[key]}`)
  return header + lines.join('')
}

/** The title that an appointment has, if any: what follows "Sobre:", up to the next label in small letters. */
export function assuntoDoAgendamento(note?: string | null): string {
  const text = (note ?? '').replace(/[\r\n]+/g, ' ').trim()
  const [, subject] = /Sobre:(.*?)(?:nome:|empresa:|assunto:|email_cliente:|$)/s.exec(text) ?? []
  return subject?.trim() ?? ''
}
