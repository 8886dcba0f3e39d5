import type { ClientDetail } from '../../../shared/settings.ts'
import type { GoogleEvent } from './google/index.ts'
import type { TavrelAppointment, TavrelBusiness, TavrelService } from './tavrel/index.ts'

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
  | `cadastro-${'telefone' | 'nome' | 'email' | 'senha'}`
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
  /** The name that the customer has given himself in WhatsApp. */
  chatName?: string | null
  /** What the customer was told last. */
  asked?: string
  /** What he has said of his wish, from his first message on. */
  pedido: string
  /** When he has named a day in it, in milliseconds since 1970: an hour later "amanhã" may be today. */
  pedidoEm?: number
  /** The day and the hour that a model has read in it before he was asked for them: "14/01/2027 15:00". */
  quando?: string

  /** From which hour on the customer may mean the morning, as the shop is open. */
  abre?: number

  /** What is booked, or the time to which an appointment moves. */
  data: string
  hora: string
  /** He has named more days or hours than one: one appointment is made at a time. */
  temOutros?: boolean
  /** Empty when he has nothing to add; without it he has yet to be asked. */
  observação?: string
  /** What he wrote first may seem enough to him: that he will not come, or wants the hour that he has named. */
  seemsEnough?: boolean
  /** The calendar was away at his latest answer, and he was asked to send it again. */
  isUnreached?: boolean
  /** The calendar was away when the menu was to open: he has not read it yet. */
  semMenu?: boolean
  /** How often the calendar was away when he had left that question open. */
  tentativas?: number
  dadosCliente: Partial<Record<ClientDetail, string>>

  /** The appointments as they were last listed, and the number that the customer chose, from 1. */
  agendamentosGeral: Appointment[]
  escolhasUsuarios?: number

  /** What only Tavrel needs. */
  negocio?: TavrelBusiness
  dadosClienteTavrel?: ClientDraft
  /** What the customer chooses from. */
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
  /** Where the chat hides it. */
  phone?: string
  name?: string
  email?: string
  staff_id?: string | number
  service?: TavrelService
}
