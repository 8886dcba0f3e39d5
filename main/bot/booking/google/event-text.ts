import * as v from 'valibot'
import { numberOf } from '../../../../shared/phone-numbers.ts'
import type { ClientDetail } from '../../../../shared/settings.ts'
import type { Visit } from '../calendar.ts'
import type { GoogleEvent } from './events.ts'

// What an event says of its customer. The list of a customer's appointments and their moves read it back.

export type Details = Partial<Record<ClientDetail, string>>

const details: ClientDetail[] = ['nome', 'empresa', 'assunto', 'email_cliente']

export function titleOf({ turn, booking, instance }: Visit): string {
  const { nome } = booking.dadosCliente
  const phone = numberOf(turn.chatId)
  return [instance.NOME_PADRAO_AGENDAMENTO, nome && ` com ${nome}`, phone && ` - ${phone}`].filter(Boolean).join('')
}

export function descriptionOf({ booking, instance }: Visit): string {
  const lines = details.map(key => [instance.NOME_CAMPOS[key], booking.dadosCliente[key]])
  return [...lines, ['Observação', booking.observação]]
    .filter(([, value]) => value)
    .map(([label, value]) => `${label}: ${value}`)
    .join('\n')
}

/** The number that a booking's title ends with; events that the owner typed have none. */
export const phoneIn = (title: string): string | undefined => / - (\d+)$/.exec(title)?.[1]

/** What customers read of an event: their own number tells them nothing. */
export const shownTitle = (title: string): string => title.replace(/ - \d+$/, '')

/** Whose event it is: a booking may mention another customer's number in its note. */
export function isAbout({ summary = '', description = '' }: GoogleEvent, phone: string): boolean {
  const owner = phoneIn(summary)
  return owner ? owner === phone : new RegExp(`\\b${phone}\\b`).test(`${summary}\n${description}`)
}

/** Only what was entered under the usual labels is found. */
export function detailsIn(description: string): Details {
  const text = plainText(description)
  const after = (label: string) => new RegExp(`${label}: (.+)`).exec(text)?.[1]?.trim()
  return {
    nome: after('Nome'),
    empresa: after('Empresa'),
    assunto: after('Assunto'),
    email_cliente: after('Email'),
  }
}

/** A description becomes HTML once the owner has edited it in Google's page. */
const plainText = (description: string): string =>
  description
    .replace(/<br\s*\/?>/gi, '\n')
    .replace(/<[^<>]*>/g, '')
    .replaceAll('&amp;', '&')

const address = v.pipe(v.string(), v.rfcEmail(), v.regex(/@[^@]*\./))

/** The address that an invitation can go to. */
export function inviteeIn({ email_cliente }: Details): string | undefined {
  const email = email_cliente?.trim()
  return v.is(address, email) ? email : undefined
}
