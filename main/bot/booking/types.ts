import type { ClientDetail } from '../../../shared/settings.ts'
import type { GoogleEvent } from './google/index.ts'
import type { TavrelAppointment, TavrelBusiness, TavrelService, TavrelStaff } from './tavrel/index.ts'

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
  /** What is booked, or the time to which an appointment moves: "YYYY-MM-DD" and "HH:MM". */
  data: string
  hora: string
  /** Empty when he has nothing to add; without it he has yet to be asked. */
  observação?: string
  dadosCliente: Partial<Record<ClientDetail, string>>

  /** The appointments as they were last listed, and the number that the customer chose, from 1. */
  agendamentosGeral: Appointment[]
  escolhasUsuarios?: number

  /** What only Tavrel needs. */
  negocio?: TavrelBusiness
  dadosClienteTavrel?: ClientDraft
  /** What the customer chooses from. */
  funcionariosMapeados?: TavrelStaff[]
  servicosMapeados?: TavrelService[]
}

export interface Appointment {
  id: string | number
  title: string
  /** A moment; a whole day has none. */
  start?: string
  /** Where the customer is to know it. */
  end?: string
  /** As the calendar gave it: a move copies from it. */
  source: GoogleEvent | TavrelAppointment
}

/** From one moment to another. */
export interface Slot {
  dataInicio: string
  dataFim: string
}

/** What a customer has said of himself and chosen. The password goes to Tavrel at once. */
interface ClientDraft {
  name?: string
  email?: string
  staff_id?: string | number
  service?: TavrelService
}
