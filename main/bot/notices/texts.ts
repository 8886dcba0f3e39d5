import { numberToCall } from '../../../shared/phone-numbers.ts'
import { type ChatAddress, latestWords } from '../chat/index.ts'

/** Whom a notice is about. Some have given themselves no name. */
export interface Customer extends ChatAddress {
  chatName?: string | null
}

/** How the staff reads of a customer. */
export const customerNamed = (name: string | null | undefined, chatId: string): string =>
  `O cliente: ${name || 'não informado'}, número: ${numberToCall(chatId)}`

/** Every notice names its customer in one of these ways. */
export const isNotice = (text: string): boolean => /número( do cliente)?: (\d|oculto)/i.test(text)

const sides = { customer: 'Cliente', shop: 'Loja' }

/** What was said last in a chat, oldest first. */
export const latestLines = (chat: ChatAddress): string[] =>
  latestWords(chat).map(({ by, words }) => `- ${sides[by]}: ${words}`)

/** What somebody has to know to go on with a customer: what it is about, who he is, and what was said last. */
export function noticeOf(customer: Customer, news: string): string {
  const { chatId, chatName } = customer
  const lines = [
    news.trim(),
    `Número do cliente: ${numberToCall(chatId)}`,
    `Nome do cliente: ${chatName || 'não informado'}`,
    ['Últimas mensagens:', ...latestLines(customer)].join('\n'),
  ]
  return lines.filter(Boolean).join(' \n\n ')
}
