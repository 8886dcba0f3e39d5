import type { Visit } from '../calendar.ts'
import { askService, isRefusal } from './client.ts'
import { businessAnswer, customerAnswer, servicesAnswer, type TavrelBusiness, type TavrelService } from './records.ts'

/** The business of an account, by its e-mail address. */
export async function findBusiness(email: string): Promise<TavrelBusiness | undefined> {
  const answer = await askService('GET /api/business', { id: email }, businessAnswer).catch(error => {
    if (isRefusal(error)) return undefined
    throw error
  })
  const dadosMasterTavrel = answer?.business[0]
  return (
    dadosMasterTavrel && {
      dadosMasterTavrel,
      funcionariosDoMasterTavrel: answer.staffs,
      dadosWorkingDaysMasterTavrel: answer.working_days,
      dadosWorkingTimesMasterTavrel: answer.working_times,
      holidaysMasterTavrel: dadosMasterTavrel.holidays ?? [],
    }
  )
}

export async function findServices({ dadosMasterTavrel }: TavrelBusiness): Promise<TavrelService[]> {
  const { services } = await askService('GET /api/services', { id: dadosMasterTavrel.email }, servicesAnswer)
  return services
}

/** Who writes in a chat; undefined for a number that Tavrel does not know. */
export async function findCustomer(visit: Visit): Promise<{ id: string | number } | undefined> {
  const { customers, error } = await askService('GET /api/customer', { id: phoneOf(visit) }, customerAnswer)
  const [customer] = customers
  if (!customer && error !== 'Customer not found') throw new Error('O Quendra não disse quem é o cliente')
  return customer
}

/** The customer's telephone: the number that he writes from, or the one that he has told us where WhatsApp hides it. */
export const phoneOf = ({ booking, turn }: Visit): string =>
  booking.dadosClienteTavrel?.phone ?? nationalNumber(turn.chatId)

/** A customer's number as Tavrel knows it: a Brazilian one without 55, and with the 9 that WhatsApp may leave out. */
export function nationalNumber(chatId: string): string {
  const [number] = chatId.split('@') as [string]
  const [, area, rest] = /^55(\d\d)(\d{8,9})$/.exec(number) ?? []
  return area && rest ? area + rest.padStart(9, '9') : number
}
