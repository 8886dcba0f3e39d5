import { numberOf } from '../../../../shared/phone-numbers.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { config } from '../../../config.ts'
import { isRefusal } from '../../util/index.ts'
import { CalendarClosed } from '../calendar.ts'
import { askService } from './client.ts'
import { businessAnswer, customerAnswer, servicesAnswer, type TavrelBusiness, type TavrelService } from './records.ts'

/** The business of the account that the owner has selected. */
export async function findBusiness({ CONTA_TAVREL_SELECIONADA: id }: InstanceSettings): Promise<TavrelBusiness> {
  if (!config.PEXARO_BOOKING_URL) throw new CalendarClosed('Falta dizer a este Pexaro onde fica o Quendra')
  const answer = await askService('GET /api/business', { id }, businessAnswer).catch(error => {
    if (isRefusal(error)) return undefined
    throw error
  })
  const dadosMasterTavrel = answer?.business[0]
  if (!dadosMasterTavrel) {
    throw new CalendarClosed(`O Quendra não tem dados do negócio. Revise a conta em "Agendamento": ${id || 'nenhuma'}`)
  }
  return {
    dadosMasterTavrel,
    funcionariosDoMasterTavrel: answer.staffs,
    dadosWorkingDaysMasterTavrel: answer.working_days,
    dadosWorkingTimesMasterTavrel: answer.working_times,
    holidaysMasterTavrel: dadosMasterTavrel.holidays,
  }
}

export async function findServices({ dadosMasterTavrel }: TavrelBusiness): Promise<TavrelService[]> {
  const { services } = await askService('GET /api/services', { id: dadosMasterTavrel.email }, servicesAnswer)
  return services
}

/** A chat's customer; undefined for a number that Tavrel does not know. */
export async function findCustomer(chatId: string): Promise<{ id: string | number } | undefined> {
  const { customers, error } = await askService('GET /api/customer', { id: nationalNumber(chatId) }, customerAnswer)
  const [customer] = customers
  if (!customer && error !== 'Customer not found') throw new Error('O Quendra não disse quem é o cliente')
  return customer
}

/** A customer's number as Tavrel knows it: a Brazilian one without 55, and with the 9 that WhatsApp may leave out. */
export function nationalNumber(chatId: string): string {
  const number = numberOf(chatId)
  const [, area, rest] = /^55(\d\d)(\d{8,9})$/.exec(number) ?? []
  return area && rest ? area + rest.padStart(9, '9') : number
}
