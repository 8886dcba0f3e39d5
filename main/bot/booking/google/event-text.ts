import * as v from 'valibot'
import { defaultSettings } from '../../../../shared/defaults.ts'
import { numberOf } from '../../../../shared/phone-numbers.ts'
import type { ClientDetail } from '../../../../shared/settings.ts'
import { clientDetails } from '../types.ts'
import type { Visit } from '../visit.ts'

// An event names its customer. The list of his appointments and their moves read that back.

export type Details = Partial<Record<ClientDetail, string>>

export function titleOf({ turn, booking, settings, texts }: Visit): string {
  const { nome } = booking.dadosCliente
  const { NOME_PADRAO_AGENDAMENTO: name } = settings
  return `${nome ? texts.with(name, nome) : name} - ${numberOf(turn.chatId)}`
}

export function descriptionOf({ booking, settings, texts }: Visit): string {
  const lines = clientDetails.map(key => [settings.NOME_CAMPOS[key], booking.dadosCliente[key]])
  return [...lines, [texts.note, booking.observação]]
    .filter(([, value]) => value)
    .map(([label, value]) => `${label}: ${value}`)
    .join('\n')
}

/** The number that a booking's title ends with; events that the owner typed have none. */
export const phoneIn = (title = ''): string | undefined => / - (\d+)$/.exec(title)?.[1]

/** The details that stand under the labels that the owner uses, or under those of a new account. */
export function detailsIn(description: string, labels: Details): Details {
  const lines = plainText(description).split('\n')
  const after = (label?: string) => lines.find(line => line.startsWith(`${label}: `))?.slice(`${label}: `.length)
  const usual = defaultSettings.NOME_CAMPOS
  return Object.fromEntries(clientDetails.map(key => [key, (after(labels[key]) ?? after(usual[key]))?.trim()]))
}

/** A description becomes HTML once the owner has edited it in Google's page. */
const plainText = (description: string): string =>
  description
    .replace(/<br\s*\/?>/gi, '\n')
    .replace(/<[^<>]*>/g, '')
    .replaceAll('&amp;', '&')

const address = v.pipe(v.string(), v.rfcEmail(), v.regex(/@[^@]*\./))

/** The customer, if an invitation can go to his address. */
export function guestsIn({ email_cliente }: Details): string[] {
  const email = email_cliente?.trim()
  return v.is(address, email) ? [email] : []
}
