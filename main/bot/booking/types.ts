import type { ClientDetail } from '../../../shared/settings.ts'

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
  /** The menu has gone out. */
  firstMessageEnviada: boolean
  /** What the customer was told last. */
  asked?: string
  /** What the customer wrote first. */
  pedido: string

  /** The new appointment; the file holds these three. `data` has the calendar's own form, `hora` is "HH:MM". */
  data: string
  hora: string
  observação: string
  dadosCliente: Partial<Record<ClientDetail, string>>

  /** The appointments as they were last listed, the number that the customer chose (from 1), and its new time. */
  agendamentosGeral: Appointment[]
  escolhasUsuarios?: number
  /** "DD/MM/YYYY" */
  novaDataUsuarios?: string
  novaHoraUsuarios?: string

  /** What only Tavrel needs. */
  negocio?: TavrelBusiness
  dadosClienteTavrel?: ClientDraft
  /** What the customer chooses from. */
  servicosMapeados?: TavrelService[]
}

export interface Appointment {
  id: string | number
  title: string
  /** "DD/MM/YYYY HH:MM" in São Paulo; empty for a whole day. */
  start: string
  /** The same for its end, where the customer is to know it. */
  end?: string
  /** As the calendar gave it: a move copies from it. */
  source: CalendarAppointment | TavrelAppointment
}

/** A time that somebody wants; `dataInicio` and `dataFim` are ISO texts with São Paulo's offset. */
export interface Slot {
  /** "YYYY-MM-DD" */
  date: string
  /** "HH:MM" */
  time: string
  dataInicio: string
  dataFim: string
}

export interface BookingCheckResult {
  success: boolean
  /** For the customer. */
  mensagem?: string
  emPausa?: boolean
}

export interface CalendarAppointment {
  eventId: string
  summary?: string
  description?: string
  start?: string
  end?: string
  htmlLink?: string
}

export interface TavrelAppointment {
  id: string | number
  /** "YYYY-MM-DD" */
  date: string
  /** "HH:MM-HH:MM"; an appointment without it is not listed. */
  time?: string | null
  note?: string | null
  service_id: string | number
  staff_id: string | number
}

export interface TavrelBusiness {
  dadosMasterTavrel: { slug: string; uid: string; email: string; user_id: string | number }
  funcionariosDoMasterTavrel: { id: string | number; name: string }[]
  dadosWorkingDaysMasterTavrel: WorkingDay[]
  dadosWorkingTimesMasterTavrel: WorkingTime[]
  holidaysMasterTavrel: string[]
}

export interface WorkingDay {
  /** 1 is Sunday. */
  day: number | string
  staff_id: unknown
  start?: string
  end?: string
}

/** A break, whatever its name says. */
export interface WorkingTime {
  day: number
  start: string
  end: string
}

/** What a customer has said of himself and chosen. The password goes to Tavrel at once. */
export interface ClientDraft {
  name?: string
  email?: string
  staff_id?: string | number
  service?: TavrelService
}

export interface TavrelService {
  id: string | number
  name: string
  duration: number
  duration_type: 'hour' | 'minute'
}
