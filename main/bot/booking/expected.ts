import { type ChatAddress, isExpected } from '../chat/index.ts'
import { chat } from '../sending/index.ts'
import { silentTurn, type Turn } from '../turn.ts'
import { newBooking, visitOf } from './booking.ts'
import { expectAt } from './road/list.ts'

/** Whether a customer has an appointment before him, also one that the shop has entered itself, such as a weekly lesson. */
export async function hasAppointment({ instanceId, chatId }: ChatAddress): Promise<boolean> {
  const turn = silentTurn(chat(instanceId, chatId))
  if (turn.settings.AGENDAMENTO_FLAG && !isExpected(chatId)) {
    await looksUp(turn).catch(error => console.warn(`⚠️ A agenda não disse se ${chatId} tem um horário:`, error))
  }
  return isExpected(chatId)
}

async function looksUp(turn: Turn): Promise<void> {
  const visit = visitOf(turn, newBooking(turn))
  const { calendar } = visit
  if (calendar.hides?.(visit)) return
  const booking = { ...visit.booking, ...(await calendar.prepares(visit)) }
  const appointments = await calendar.appointmentsOf({ ...visit, booking })
  if (appointments?.length) expectAt(turn, appointments)
}
