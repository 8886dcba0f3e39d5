import { withCountry } from '../../../../shared/phone-numbers.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { answerIn } from '../answers.ts'
import type { Visit } from '../calendar.ts'
import type { Booking } from '../types.ts'
import { worded } from '../wording.ts'
import { decide } from './changes.ts'
import { findsCustomer, offersStaff } from './choice.ts'
import { findCustomer, nationalNumber, phoneOf } from './look-ups.ts'
import { questions, registration } from './texts.ts'

// Whoever books for the first time gets an account at Tavrel.

/** Takes the telephone of a customer whose number WhatsApp hides. */
export async function customerPhone(visit: Visit): Promise<Outcome<Booking>> {
  const { booking } = visit
  const number = withCountry(await answerIn(visit, 'telefone'))
  if (!number) return { next: booking, says: await worded(visit, registration.invalidPhone) }
  return findsCustomer({ ...visit, booking: { ...booking, dadosClienteTavrel: { phone: nationalNumber(number) } } })
}

export async function customerName(visit: Visit): Promise<Outcome<Booking>> {
  const { booking } = visit
  const name = await answerIn(visit, 'nome')
  const dadosClienteTavrel = { ...booking.dadosClienteTavrel, name }
  const next: Booking = { ...booking, etapa: 'cadastro-email', dadosClienteTavrel }
  return { next, says: await worded(visit, questions.askEmail(name)) }
}

export async function customerEmail(visit: Visit): Promise<Outcome<Booking>> {
  const { booking } = visit
  const email = await answerIn(visit, 'e-mail')
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) return { next: booking, says: registration.invalidEmail }
  const dadosClienteTavrel = { ...booking.dadosClienteTavrel, email }
  return { next: { ...booking, etapa: 'cadastro-senha', dadosClienteTavrel }, says: registration.askPassword }
}

/** Registers the customer. The password goes to Tavrel and nowhere else. */
export async function customerPassword(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, turn } = visit
  const password = turn.typedText.trim()
  // A spoken one is read by nobody.
  if (!password) return { next: booking, says: registration.typePassword }
  const { uid, user_id } = booking.negocio!.dadosMasterTavrel
  const { name = '', email = '' } = booking.dadosClienteTavrel!
  const customer = { uid, name, phone: phoneOf(visit), email, password }
  const isKnown = async () => (await findCustomer(visit)) !== undefined
  const decision = await decide(`POST /api/customer/${encodeURIComponent(user_id)}`, customer, isKnown)
  if (!decision) return { next: booking, says: registration.refused }
  return decision.success ? offersStaff(visit) : { next: 'end', says: registration.failed }
}
