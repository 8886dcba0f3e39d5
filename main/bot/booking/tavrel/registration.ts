import { withCountry } from '../../../../shared/phone-numbers.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { callStaff } from '../../notices/index.ts'
import { givesUpIn, isOnlyThanks, yesOrNoIn } from '../../words/index.ts'
import type { BookingQuestion, Visit } from '../calendar.ts'
import { detailAsked } from '../road/completion.ts'
import { detailsTold } from '../road/details.ts'
import { leaves } from '../road/leaving.ts'
import { staffTextsOf } from '../texts/index.ts'
import type { Booking } from '../types.ts'
import { decide } from './changes.ts'
import { findsCustomer, offersStaff } from './choice.ts'
import { findCustomer, nationalNumber, phoneOf } from './look-ups.ts'

// Whoever books for the first time gets an account at Tavrel.

/** Takes the telephone of a customer whose number WhatsApp hides. */
export const customerPhone: BookingQuestion = {
  expects: {
    tells: 'o telefone dele',
    plain: words => (/^[\d\s()+.-]+$/.test(words) ? words : undefined),
    form: 'o telefone com o DDD, só em algarismos',
  },
  async takes(visit, answer) {
    const { booking, texts } = visit
    if (answer.is === 'no') return leaves(visit)
    const number = withCountry(answer.value)
    if (!number) return { next: booking, says: texts.invalidPhone, isRemark: true }
    return findsCustomer({ ...visit, booking: { ...booking, dadosClienteTavrel: { phone: nationalNumber(number) } } })
  },
  again: async ({ texts }) => texts.invalidPhone,
}

export const customerName: BookingQuestion = {
  expects: detailAsked('nome', 'nome'),
  async takes(visit, { is, value: name }) {
    const { booking, texts } = visit
    if (is === 'no') return leaves(visit)
    if (is === 'yes') return { next: booking, says: booking.asked }
    const dadosClienteTavrel = { ...booking.dadosClienteTavrel, name }
    const next: Booking = { ...booking, etapa: 'cadastro-email', dadosClienteTavrel }
    return { next, says: texts.askEmail }
  },
}

export const customerEmail: BookingQuestion = {
  expects: detailAsked('email_cliente', 'e-mail'),
  async takes(visit, { is, value: email }) {
    const { booking, settings, texts } = visit
    if (is === 'no') return leavesUnregistered(visit)
    if (!/^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(email)) {
      return { next: booking, says: texts.invalidEmail, isRemark: true }
    }
    const dadosClienteTavrel = { ...booking.dadosClienteTavrel, email }
    const dadosCliente = detailsTold(settings, dadosClienteTavrel.name!, email)
    const next: Booking = { ...booking, etapa: 'cadastro-senha', dadosClienteTavrel, dadosCliente }
    return { next, says: texts.askPassword }
  },
  again: async ({ texts }) => texts.invalidEmail,
}

/** Who has no address cannot book here, but wants to come all the same. */
async function leavesUnregistered({ texts, turn }: Visit): Promise<Outcome<Booking>> {
  const owes = await callStaff(turn, staffTextsOf(turn.instanceId).noEmail)
  return { next: 'end', says: owes ? texts.noEmail : texts.noEmailAlone, owes }
}

/** Registers the customer. The password goes to Tavrel and nowhere else. */
export async function customerPassword(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, texts, turn } = visit
  const { typedText } = turn
  if (givesUpIn(typedText)) return leaves(visit)
  const password = passwordIn(typedText)
  // A spoken one is read by nobody.
  if (!password) return { next: booking, says: texts.typePassword }
  // No model may hear what somebody asks or tells here.
  if (isRemark(password)) return { next: booking, says: texts.whatPassword }
  const { uid, user_id } = booking.negocio!.dadosMasterTavrel
  const { name = '', email = '' } = booking.dadosClienteTavrel!
  const customer = { uid, name, phone: phoneOf(visit), email, password }
  const isKnown = async () => (await findCustomer(visit)) !== undefined
  const decision = await decide(`POST /api/customer/${encodeURIComponent(user_id)}`, customer, isKnown)
  if (!decision) return { next: booking, says: texts.refusedPassword }
  return decision.success ? offersStaff(visit) : { next: 'end', says: texts.notRegistered }
}

const LONGEST_PASSWORD = 3
const LEAD_IN =
  /^((a|my|the|la|mi) )?(minha )?(senha|password|contraseña|pode ser|coloca|p[oõ]e|puede ser|pon)(?!\p{L})/iu

/** "Pra que senha?", "Ai, meu filho, não sei", "Pode ser lulu1950": nobody signs in with that later. */
function isRemark(typed: string): boolean {
  const words = typed.split(/\s+/)
  if (words.length > LONGEST_PASSWORD || yesOrNoIn(typed) || isOnlyThanks(typed)) return true
  return words.length > 1 && (/\?(\s|$)/.test(typed) || LEAD_IN.test(typed))
}

/** In several messages it has been typed in parts, beside an "ok". */
function passwordIn(typed: string): string {
  const lines = typed.trim().split('\n')
  return lines.length === 1 ? lines[0]! : lines.filter(line => !isOnlyThanks(line)).join('')
}
