import { numberToCall } from '../../../shared/phone-numbers.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { type ChatAddress, latestWords } from '../chat/index.ts'
import { byLanguage } from '../util/index.ts'

const textsOf = byLanguage({
  pt: {
    unnamed: 'não informado',
    hidden: 'oculto',
    number: 'Número do cliente',
    name: 'Nome do cliente',
    answer: 'Para responder, escreva na conversa do cliente. O que você escreve aqui ele não lê.',
    latest: 'Últimas mensagens',
    customer: 'Cliente',
    shop: 'Loja',
  },
  en: {
    unnamed: 'unknown',
    hidden: 'hidden',
    number: 'Customer’s number',
    name: 'Customer’s name',
    answer: 'To answer, write in the customer’s chat. They do not read what you write here.',
    latest: 'Latest messages',
    customer: 'Customer',
    shop: 'Shop',
  },
  es: {
    unnamed: 'no indicado',
    hidden: 'oculto',
    number: 'Número del cliente',
    name: 'Nombre del cliente',
    answer: 'Para responder, escribe en el chat del cliente. Lo que escribes aquí no lo lee.',
    latest: 'Últimos mensajes',
    customer: 'Cliente',
    shop: 'Tienda',
  },
})

/** Whom a notice is about. Some have given themselves no name. */
export interface Customer extends ChatAddress {
  chatName?: string | null
  /** What he has written, where it is about that. */
  msg?: Pick<WaMessage, 'key'>
}

/** How the staff reads of a customer. */
export function asCalled({ instanceId, chatId, chatName }: Customer): { name: string; number: string } {
  const { unnamed, hidden } = textsOf(instanceId)
  return { name: chatName || unnamed, number: numberToCall(chatId, hidden) }
}

/** Every notice names its customer in one of these ways. */
export const isNotice = (text: string): boolean =>
  /(número( do cliente| del cliente)?|number): (\d|oculto|hidden)/i.test(text)

/** What was said last in a chat, oldest first. */
export function latestLines(chat: ChatAddress): string[] {
  const texts = textsOf(chat.instanceId)
  return latestWords(chat).map(({ by, words }) => `- ${texts[by]}: ${words}`)
}

/** WhatsApp hides the end of a longer notice, where the news stands. */
const MOST_LINES = 12

/**
 * What somebody has to know to go on with a customer: what it is about, who he is, and what was said last, with the answer
 * that he is about to read.
 */
export function noticeOf(customer: Customer, news: string, answer?: string): string {
  const texts = textsOf(customer.instanceId)
  const { name, number } = asCalled(customer)
  const said = [...latestLines(customer), ...(answer ? [`- ${texts.shop}: ${answer.replace(/\s+/g, ' ')}`] : [])]
  const lines = [
    news.trim(),
    `${texts.number}: ${number}`,
    `${texts.name}: ${name}`,
    texts.answer,
    [`${texts.latest}:`, ...said.slice(-MOST_LINES)].join('\n'),
  ]
  return lines.filter(Boolean).join(' \n\n ')
}
