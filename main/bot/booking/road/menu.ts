/*
 * Shows the booking menu and turns the customer's answer into a step. The answer becomes a
 * one-based number, which picks an entry of `options`, and its `leads` gives the next stage and
 * the reply. The booking carries the state between turns: what `prepares` learns is laid over it,
 * and `backToMenu` drops the earlier choices.
 */
import type { Outcome } from '../../dialogue/index.ts'
import { plainWords } from '../../words/index.ts'
import { choiceIn, entryAsked } from '../answers.ts'
import type { BookingQuestion, BookingStep, Visit } from '../calendar.ts'
import type { Booking } from '../types.ts'
import { worded } from '../wording.ts'
import { leaves } from './leaving.ts'
import { lists } from './list.ts'

/** Opens the dialogue with the menu. */
export async function showsMenu(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar } = visit
  const [learnt, says] = await Promise.all([calendar.prepares(visit), worded(visit, calendar.menu)])
  return { next: { ...booking, ...learnt }, says }
}

/** Nothing of what the customer has chosen on his way counts for what he chooses now. */
export async function backToMenu(visit: Visit): Promise<Outcome<Booking>> {
  const { tipoCalendario, chatName, negocio, abre, seemsEnough } = visit.booking
  const nothing = { pedido: '', data: '', hora: '', dadosCliente: {}, agendamentosGeral: [] }
  // Built anew, not spread from the old booking, so `escolhasUsuarios` is gone: `stagesOf` then
  // gives `data` and `hora`, not the stages of a move.
  const next: Booking = { etapa: 'inicio', tipoCalendario, chatName, negocio, abre, seemsEnough, ...nothing }
  return { next, says: await worded(visit, 'backToMenu') }
}

/** What the menu offers, and what people say for it. */
const options: { verbs: string; leads: BookingStep }[] = [
  { verbs: 'agendar|marcar|book|reservar', leads: visit => visit.calendar.startsBooking(visit) },
  { verbs: 'consultar|ver|see', leads: visit => lists(visit, 'consultar') },
  { verbs: 'cancel(ar?)?|desmarcar?', leads: visit => lists(visit, 'cancelar') },
  { verbs: 'reagendar|remarcar|mudar|reschedule|move|change|cambiar', leads: visit => lists(visit, 'remarcar') },
  { verbs: 'sair|exit|salir', leads: leaves },
]

/** Leads on who has not got the menu, because the calendar was away. */
async function opensLate(visit: Visit, option?: (typeof options)[number]): Promise<Outcome<Booking>> {
  const booking = { ...visit.booking, semMenu: undefined }
  if (!option) return showsMenu({ ...visit, booking })
  // This way skips `showsMenu`, so `prepares` has to run here, before the option starts.
  return option.leads({ ...visit, booking: { ...booking, ...(await visit.calendar.prepares(visit)) } })
}

const wanting = 'quero|preciso|pode|bora|i (want|need) to|quiero|necesito'
const objects = 'um|o|os|meu|meus|horarios?|agendamentos?|an?|my|the|appointments?|una|la|las|mis?|citas?'

/** "Quero marcar um horário", "pode marcar" */
function optionCalled(words: string): number | undefined {
  const said = plainWords(words)
  // The whole message has to fit: "quero marcar um horario" gives place 0, so option 1, while
  // "quero marcar quinta" fits nothing, as a day is not among the objects. The anchors also keep
  // "desmarcar" from counting as "marcar".
  const place = options.findIndex(({ verbs }) => RegExp(`^((${wanting}) )?(${verbs})( (${objects}))*$`).test(said))
  return place < 0 ? undefined : place + 1
}

export const menu: BookingQuestion = {
  expects: entryAsked('que opção do menu ele quer', optionCalled),
  async takes(visit, answer) {
    if (answer.is === 'no') return leaves(visit)
    // A missing number becomes 0, and `options[-1]` is undefined, as is an entry past the last.
    const { number = 0, booking } = choiceIn(visit, answer)
    const option = options[number - 1]
    // Comes before the test for an option, so that an unclear answer brings the menu here and not
    // `notUnderstood`.
    if (booking.semMenu) return opensLate({ ...visit, booking }, option)
    if (option) return option.leads({ ...visit, booking })
    return { next: visit.booking, says: await worded(visit, 'notUnderstood'), isRemark: true }
  },
  again: visit => worded(visit, 'notUnderstood'),
}
