import type { TavrelBusiness, TavrelService } from '../types.ts'
import { askService, isRefusal } from './client.ts'

interface BusinessAnswer {
  business?: (TavrelBusiness['dadosMasterTavrel'] & { holidays?: string[] | null })[]
  staffs?: TavrelBusiness['funcionariosDoMasterTavrel']
  working_days?: TavrelBusiness['dadosWorkingDaysMasterTavrel']
  working_times?: TavrelBusiness['dadosWorkingTimesMasterTavrel']
}

/** The business of an account, by its e-mail address. */
export async function findBusiness(email: string): Promise<TavrelBusiness | undefined> {
  const answer = await askService<BusinessAnswer>('GET /api/business', { id: email }).catch(error => {
    if (isRefusal(error)) return {} as BusinessAnswer
    throw error
  })
  const { business, staffs, working_days, working_times } = answer
  const dadosMasterTavrel = business?.[0]
  return (
    dadosMasterTavrel && {
      dadosMasterTavrel,
      funcionariosDoMasterTavrel: staffs ?? [],
      dadosWorkingDaysMasterTavrel: working_days ?? [],
      dadosWorkingTimesMasterTavrel: working_times ?? [],
      holidaysMasterTavrel: dadosMasterTavrel.holidays ?? [],
    }
  )
}

export async function findServices({ dadosMasterTavrel }: TavrelBusiness): Promise<TavrelService[]> {
  const { services } = await askService<{ services?: TavrelService[] }>('GET /api/services', {
    id: dadosMasterTavrel.email,
  })
  return services ?? []
}

interface CustomerAnswer {
  customers?: { id: string | number }[]
  error?: string
}

/** Who writes in a chat; undefined for a number that Tavrel does not know. */
export async function findCustomer(chatId: string): Promise<{ id: string | number } | undefined> {
  const { customers, error } = await askService<CustomerAnswer>('GET /api/customer', { id: nationalNumber(chatId) })
  const customer = customers?.[0]
  if (!customer && error !== 'Customer not found')
    throw new Error('O serviço de agendamento não disse quem é o cliente')
  return customer
}

/** A customer's number as Tavrel knows it: a Brazilian one without 55, and with the 9 that WhatsApp may leave out. */
export function nationalNumber(chatId: string): string {
  const [number] = chatId.split('@') as [string]
  const [, area, rest] = /^55(\d\d)(\d{8,9})$/.exec(number) ?? []
  return area && rest ? area + rest.padStart(9, '9') : number
}
