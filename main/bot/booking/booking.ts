import type { InstanceSettings } from '../../../shared/settings.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { settings } from '../../state.ts'
import { leftOverOf } from '../chat/index.ts'
import { awaited, dialogue, type Outcome, type Question, wordsFor } from '../dialogue/index.ts'
import { matchWithAIForScheduling } from '../llm/index.ts'
import { callStaff } from '../notices/index.ts'
import { saysWord, type Turn, wishStage } from '../turn.ts'
import { isOnlyThanks, mayNameTime } from '../words/index.ts'
import { type BookingQuestion, type Calendar, CalendarClosed, type Visit } from './calendar.ts'
import { givesUpWaiting, leavesToStaff } from './closed.ts'
import { googleCalendar } from './google/index.ts'
import { bookings } from './records.ts'
import { booksInSilence } from './road/books.ts'
import { chooseToCancel, chooseToMove } from './road/choice.ts'
import { COLLEAGUE, changesColleague, colleagueAsked, isColleague } from './road/colleagues.ts'
import { detail, note } from './road/completion.ts'
import { cancel, move } from './road/existing.ts'
import { farewell, stopsHalfway } from './road/leaving.ts'
import { backToMenu, menu, showsMenu } from './road/menu.ts'
import { date, time } from './road/slot.ts'
import { criarDataISO } from './rules/clock.ts'
import {
  changesService,
  customerEmail,
  customerName,
  customerPassword,
  customerPhone,
  mode,
  OTHER_SERVICE,
  otherServiceAsked,
  service,
  staff,
  tavrelCalendar,
} from './tavrel/index.ts'
import { staffTextsOf, textsOf } from './texts/index.ts'
import type { Booking } from './types.ts'

const calendars: Record<Booking['tipoCalendario'], Calendar> = { google: googleCalendar, tavrel: tavrelCalendar }

export const visitOf = (turn: Turn, booking: Booking): Visit => ({
  turn,
  booking,
  calendar: calendars[booking.tipoCalendario],
  settings: settings.get(turn.instanceId)!,
  texts: textsOf(turn.instanceId),
})

/** Leads a customer on, or leaves him to the staff where nobody can book. */
const leading =
  (step: (visit: Visit) => Promise<Outcome<Booking>>) =>
  async (turn: Turn, booking: Booking): Promise<Outcome<Booking>> => {
    const visit = visitOf(turn, { ...booking, isUnreached: undefined })
    try {
      return await step(visit)
    } catch (error) {
      if (error instanceof CalendarClosed) return leavesToStaff(visit, error)
      throw error
    }
  }

const at = ({ expects, takes, again, isLasting }: BookingQuestion): Question<Booking> => ({
  expects,
  isLasting,
  takes: (answer, turn, booking) => leading(visit => takes(visit, answer))(turn, booking),
  again: again && ((turn, booking) => again(visitOf(turn, booking))),
})

const colleaguesOf = (booking: Booking) => calendars[booking.tipoCalendario].colleaguesOf(booking)

/** The same for a question at which the customer may want something else that the menu offers, somebody else or another service. */
const onTheWay = (
  { expects, takes, ...question }: BookingQuestion,
  elsewhere = 'ele quer ver ou cancelar um agendamento já marcado antes',
): Question<Booking> =>
  at({
    ...question,
    expects: {
      ...expects,
      plain: (words, booking, turn) =>
        expects.plain?.(words, booking, turn) ??
        (isColleague(colleaguesOf(booking), words, booking) ? COLLEAGUE : undefined),
      or: booking => ({
        ...wordsFor(expects, booking),
        MENU: elsewhere,
        ...colleagueAsked(colleaguesOf(booking)),
        ...otherServiceAsked(booking),
      }),
    },
    async takes(visit, answer) {
      if (answer.value === COLLEAGUE) return changesColleague(visit, answer)
      if (answer.value === OTHER_SERVICE) return changesService(visit, answer)
      if (answer.value !== 'MENU') return takes(visit, answer)
      return { ...(await backToMenu(visit)), rest: visit.turn.typedText }
    },
  })

export const PATIENCE_MS = 10 * MINUTE_MS

/** Who has chosen an hour that is about to begin is on his way: his silence books it before. */
function patienceMs(booking: Booking): number {
  if (booking.etapa !== 'observacao') return PATIENCE_MS
  const { dataInicio } = criarDataISO(booking.data, booking.hora, '')
  return Math.min(PATIENCE_MS, Math.floor((Date.parse(dataInicio) - Date.now()) / 2))
}

/** What comes of a question that a customer has left open. The last one says that the appointment is made without an answer. */
export async function leftOpen(turn: Turn, booking: Booking): Promise<Outcome<Booking> | undefined> {
  if (booking.etapa === 'observacao') return leading(booksInSilence)(turn, booking)
  if (booking.isUnreached) return givesUpWaiting(visitOf(turn, booking))
  return booking.seemsEnough ? stopsHalfway(visitOf(turn, booking)) : undefined
}

/** Of who has answered more than once, the staff have heard when he read an apology. */
async function callsStaffOnce(turn: Turn): Promise<void> {
  const [first, second] = leftOverOf(turn)
  if (first && !second) await callStaff({ ...turn, msg: first.msg }, staffTextsOf(turn.instanceId).waits)
}

const isOn = ({ AGENDAMENTO_FLAG }: InstanceSettings): boolean => AGENDAMENTO_FLAG === true

export const agendamento = dialogue<Booking>({
  chats: bookings,
  steps: {
    inicio: at(menu),
    data: onTheWay(date),
    hora: onTheWay(time),
    'campo-nome': onTheWay(detail('nome')),
    'campo-empresa': onTheWay(detail('empresa')),
    'campo-assunto': onTheWay(detail('assunto')),
    'campo-email': onTheWay(detail('email_cliente')),
    observacao: onTheWay(note),
    'cancelar-escolha': onTheWay(chooseToCancel, 'ele não quer cancelar, mas marcar, ver ou mudar um horário'),
    'cancelar-confirmacao': at(cancel),
    'remarcar-escolha': onTheWay(chooseToMove, 'ele não quer mudar um horário, mas marcar, ver ou cancelar um'),
    'remarcar-data': onTheWay(date),
    'remarcar-hora': onTheWay(time),
    'remarcar-confirmacao': at(move),
    modo: onTheWay(mode),
    'cadastro-telefone': at(customerPhone),
    'cadastro-nome': at(customerName),
    'cadastro-email': at(customerEmail),
    'cadastro-senha': leading(customerPassword),
    profissional: onTheWay(staff),
    servico: onTheWay(service),
  },
  farewell: (turn, booking) => farewell(visitOf(turn, booking)),
  afterFailure: (booking, { instanceId }) => ({
    next: { ...booking, isUnreached: true },
    says: textsOf(instanceId).unreachable,
    leavesAlone: true,
  }),
  // Who was asked to write again later, and says "ok", will do so.
  inAnyStage: async ({ typedText }, booking) =>
    booking.semMenu && isOnlyThanks(typedText) ? { next: booking } : undefined,
  awaits: { 'cadastro-senha': 'password' },
  patienceMs,
  whileUnread: callsStaffOnce,
  inSilence: (turn, booking) => leftOpen({ ...turn, chatName: booking.chatName }, booking),
  isOn,
})

const [BOOKING, CANCELLING, MOVING] = [1, 3, 4]

/** Leads a customer who wants an appointment, or has one, into the booking. */
export const booking = wishStage(isOn, wantsToBook, async (turn, category) => {
  const seemsEnough = category === CANCELLING || category === MOVING || mayNameTime(turn.text)
  turn.lastly = async () => agendamento.begins(turn, await opens(turn, { ...newBooking(turn), seemsEnough }))
  return 'marcar, ver, mudar ou cancelar um horário'
})

/** As the menu counts what he may want. */
async function wantsToBook(turn: Turn): Promise<number | undefined> {
  const { instanceId, text, typedText } = turn
  const { AGENDAMENTO_COM_IA, PALAVRA_CHAVE } = turn.settings
  // A picture alone asks for no appointment.
  if (awaited(turn) || !typedText) return undefined
  if (AGENDAMENTO_COM_IA === false) return saysWord(turn, PALAVRA_CHAVE) ? BOOKING : undefined
  return (await matchWithAIForScheduling({ message: text, instanceId })) ? BOOKING : undefined
}

/** While the calendar is away there is no menu to read; sent again, the same message chooses from it. */
const opens = (turn: Turn, booking: Booking): Promise<Outcome<Booking>> =>
  leading(showsMenu)(turn, booking).catch(error => {
    console.error(`❌ O agendamento não pôde começar na conversa ${turn.chatId}:`, error)
    const { calendar, texts } = visitOf(turn, booking)
    const next = { ...booking, asked: texts[calendar.menu], semMenu: true, isUnreached: true }
    return { next, says: texts.unreachable, leavesAlone: true, isRemark: true }
  })

export const newBooking = ({ chatName, heard, settings, typedText }: Turn): Booking => ({
  etapa: 'inicio',
  chatName,
  tipoCalendario: settings.TIPO_CALENDARIO === 'tavrel' ? 'tavrel' : 'google',
  // A digit alone answers the shop's question: "2 para remarcar".
  pedido: /\p{L}/u.test(typedText) ? typedText : '',
  pedidoEm: heard.findLast(({ words }) => mayNameTime(words))?.at,
  data: '',
  hora: '',
  dadosCliente: {},
  agendamentosGeral: [],
})
