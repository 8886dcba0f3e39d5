import * as v from 'valibot'
import { defaultSettings } from '../../../../shared/defaults.ts'
import { normalizePhoneNumber, numberOf, withCountry } from '../../../../shared/phone-numbers.ts'
import type { ClientDetail } from '../../../../shared/settings.ts'
import type { Visit } from '../calendar.ts'
import type { GoogleEvent } from './events.ts'

// What an event says of its customer. The list of a customer's appointments and their moves read it back.

export type Details = Partial<Record<ClientDetail, string>>

const details: ClientDetail[] = ['nome', 'empresa', 'assunto', 'email_cliente']

export function titleOf({ turn, booking, settings, texts }: Visit): string {
  const { nome } = booking.dadosCliente
  const phone = numberOf(turn.chatId)
  const { NOME_PADRAO_AGENDAMENTO: name } = settings
  const title = nome ? texts.with(name, nome) : name
  return [title, phone && ` - ${phone}`].filter(Boolean).join('')
}

export function descriptionOf({ booking, settings, texts }: Visit): string {
  const lines = details.map(key => [settings.NOME_CAMPOS[key], booking.dadosCliente[key]])
  return [...lines, [texts.note, booking.observação]]
    .filter(([, value]) => value)
    .map(([label, value]) => `${label}: ${value}`)
    .join('\n')
}

/** The number that a booking's title ends with; events that the owner typed have none. */
export const phoneIn = (title: string): string | undefined => / - (\d+)$/.exec(title)?.[1]

/** What customers read of an event: their own number tells them nothing. */
export const shownTitle = (title: string): string => title.replace(/ - \d+$/, '')

/** What to search for, since Google finds whole words only: people type "11988887777", "98888-7777" or "9 8888-7777". */
export function wordsFor(phone: string): string[] {
  const [, area, first, last] = /^55(\d\d)9?(\d{4})(\d{4})$/.exec(phone) ?? []
  if (area) return [phone, `${area}9${first}${last}`, `9${first}${last}`, `9${first} ${last}`, `9 ${first} ${last}`]
  const [, national, local] = /^521?(\d\d(\d{8}))$/.exec(phone) ?? []
  return national ? [phone, national, `${local!.slice(0, 4)} ${local!.slice(4)}`] : [phone]
}

const local = String.raw`(?:9\W?)?\d{4}\W?\d{4}(?!\d)`
const typedNumbers = new RegExp(String.raw`(?<!\d)(?:(?:\+?55\W*)?\(?[1-9]{2}\)?\W?${local}|(?=9)${local}|\d{8,})`, 'g')
const mobile = /^(55)?([1-9]{2})?9\d{8}$/

/**
 * Whose event it is: a booking may mention another customer's number in its note. What names several people, such as a
 * hairdresser's note of her whole day, is nobody's to read or to cancel.
 */
export function isAbout({ summary = '', description = '' }: GoogleEvent, phone: string): boolean {
  const owner = phoneIn(summary)
  const typed = owner ? [owner] : (`${summary}\n${plainText(description)}`.match(typedNumbers) ?? [])
  const numbers = typed.map(number => number.replace(/\D/g, ''))
  // People leave out the area code that is also theirs.
  const inFull = (number: string) =>
    number.length === 9 ? phone.slice(0, 4) + number : (withCountry(number) ?? number)
  const isOurs = (number: string) => normalizePhoneNumber(inFull(number)) === normalizePhoneNumber(phone)
  return numbers.some(isOurs) && numbers.every(number => isOurs(number) || !mobile.test(number))
}

/** What was entered under the labels that the owner uses, or under those of a new account. */
export function detailsIn(description: string, labels: Details): Details {
  const lines = plainText(description).split('\n')
  const after = (label?: string) => lines.find(line => line.startsWith(`${label}: `))?.slice(`${label}: `.length)
  const usual = defaultSettings.NOME_CAMPOS
  return Object.fromEntries(details.map(key => [key, (after(labels[key]) ?? after(usual[key]))?.trim()]))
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
