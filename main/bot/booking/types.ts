import type { ClientDetail } from '../../../shared/settings.ts'
import type { GoogleEvent } from './google/index.ts'
import type { TavrelAppointment, TavrelBusiness, TavrelService, TavrelStaff } from './tavrel/index.ts'

/** The details of a customer, in the order in which he is asked and in which calendars show them. */
export const clientDetails: ClientDetail[] = ['nome', 'empresa', 'assunto', 'email_cliente']

/** The stages of both calendars, as `agendamento.json` names them. */
export type Etapa =
  | 'inicio'
  | 'data'
  | 'hora'
  | `campo-${'nome' | 'empresa' | 'assunto' | 'email'}`
  | 'observacao'
  | `cancelar-${'escolha' | 'confirmacao'}`
  | `remarcar-${'escolha' | 'data' | 'hora' | 'confirmacao'}`
  // Only Tavrel has the others.
  | 'modo'
  | `cadastro-${'nome' | 'email' | 'senha'}`
  | 'profissional'
  | 'servico'

/** One chat's dialogue, from the menu to its end. */
export interface Booking {
  etapa: Etapa
  /**
   * It ends with the calendar that it began with, whatever the owner chooses meanwhile. Tavrel is the maker's booking
   * service, which people know as Quendra; a service is what they book there.
   */
  tipoCalendario: 'google' | 'tavrel'
  /** The time of the new appointment, or the one to which an appointment moves: "YYYY-MM-DD" and "HH:MM". */
  data: string
  hora: string
  /** Empty when he has nothing to add; without it he has yet to be asked. */
  observação?: string
  dadosCliente: Partial<Record<ClientDetail, string>>

  /** The appointments as they were last listed, and the number that the customer chose, from 1. */
  agendamentosGeral: Appointment[]
  escolhasUsuarios?: number

  /** Only Tavrel needs these. */
  negocio?: TavrelBusiness
  dadosClienteTavrel?: ClientDraft
  isPasswordExplained?: boolean
  /** The lists that the customer chooses from. */
  funcionariosMapeados?: TavrelStaff[]
  servicosMapeados?: TavrelService[]
}

export interface Appointment {
  id: string | number
  title: string
  /** A moment; a whole day has none. */
  start?: string
  /** Only where the customer is to read it. */
  end?: string
  /** As the calendar gave it: a move copies from it. */
  source: GoogleEvent | TavrelAppointment
}

/** From one moment to another. */
export interface Slot {
  dataInicio: string
  dataFim: string
}

/** A customer's own words about himself, and his choices. The password goes to Tavrel at once and is kept nowhere. */
interface ClientDraft {
  name?: string
  email?: string
  staff_id?: string | number
  service?: TavrelService
}
