import { settings } from '../../state.ts'
import { awaited, dialogue, type Reader } from '../dialogue/index.ts'
import { matchWithAIForScheduling } from '../llm/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { isWord } from '../util/index.ts'
import { isLeaving } from './answers.ts'
import { type BookingStep, type Calendar, CalendarClosed } from './calendar.ts'
import { leavesToStaff } from './closed.ts'
import { googleCalendar } from './google/index.ts'
import { bookings } from './records.ts'
import { detail, note } from './road/completion.ts'
import { cancel, chooseToCancel, chooseToMove, move } from './road/existing.ts'
import { leaves, menu } from './road/menu.ts'
import { isGone, isThen, settled } from './road/settling.ts'
import { date, time } from './road/slot.ts'
import {
  customerEmail,
  customerName,
  customerPassword,
  customerPhone,
  mode,
  service,
  staff,
  tavrelCalendar,
} from './tavrel/index.ts'
import { texts } from './texts.ts'
import type { Booking } from './types.ts'

const calendars: Record<Booking['tipoCalendario'], Calendar> = { google: googleCalendar, tavrel: tavrelCalendar }

const at =
  (step: BookingStep): Reader<Booking> =>
  async (turn, booking) => {
    const calendar = calendars[booking.tipoCalendario]
    const visit = { turn, booking, calendar, settings: settings.get(turn.instanceId)! }
    try {
      return await step(visit)
    } catch (error) {
      if (error instanceof CalendarClosed) return leavesToStaff(visit, error)
      throw error
    }
  }

const agendamento = dialogue<Booking>({
  chats: bookings,
  steps: {
    inicio: at(menu),
    data: at(date),
    hora: at(time),
    'campo-nome': at(detail('nome')),
    'campo-empresa': at(detail('empresa')),
    'campo-assunto': at(detail('assunto')),
    'campo-email': at(detail('email_cliente')),
    observacao: at(settled(note, isThen)),
    'cancelar-escolha': at(chooseToCancel),
    'cancelar-confirmacao': at(settled(cancel, isGone)),
    'remarcar-escolha': at(chooseToMove),
    'remarcar-data': at(date),
    'remarcar-hora': at(time),
    'remarcar-confirmacao': at(settled(move, isThen)),
    modo: at(mode),
    'cadastro-telefone': at(customerPhone),
    'cadastro-nome': at(customerName),
    'cadastro-email': at(customerEmail),
    'cadastro-senha': at(customerPassword),
    profissional: at(staff),
    servico: at(service),
  },
  inAnyStage: at(async visit => (isLeaving(visit.turn) ? leaves(visit) : undefined)),
  leaveWord: 'sair',
  afterFailure: booking => ({ next: booking, says: texts.unreachable }),
  awaits: { 'cadastro-senha': 'password' },
  patienceMs: 10 * 60_000,
  isOn: ({ AGENDAMENTO_FLAG }) => AGENDAMENTO_FLAG === true,
})

/** Leads a customer who wants an appointment, or has one, into the booking. */
export const booking: Stage = async turn => {
  if (turn.settings.AGENDAMENTO_FLAG !== true || awaited(turn)) return false
  if (!(await wantsToBook(turn))) return false
  turn.lastly = () => agendamento.opens(turn, newBooking(turn))
  return 'marcar, ver, mudar ou cancelar um horário'
}

async function wantsToBook({ instanceId, AI_SELECTED, text, typedText }: Turn): Promise<boolean> {
  // A picture alone asks for no appointment.
  if (!typedText) return false
  const { AGENDAMENTO_COM_IA, PALAVRA_CHAVE } = settings.get(instanceId)!
  if (AGENDAMENTO_COM_IA === false) return isWord(text, PALAVRA_CHAVE)
  return Boolean(await matchWithAIForScheduling({ message: text, instanceId, AI_SELECTED }))
}

const newBooking = ({ instanceId, typedText }: Turn): Booking => ({
  etapa: 'inicio',
  tipoCalendario: settings.get(instanceId)!.TIPO_CALENDARIO === 'tavrel' ? 'tavrel' : 'google',
  firstMessageEnviada: false,
  pedido: typedText,
  data: '',
  hora: '',
  observação: '',
  dadosCliente: {},
  agendamentosGeral: [],
})
