import { numberToCall } from '../../../shared/phone-numbers.ts'
import type { Turn } from '../turn.ts'

/** What the staff reads where no model sums the conversation up. */
export const plainNotice = (head: string, { chatId, chatName }: Turn): string =>
  `${head} \n\n Número do cliente: ${numberToCall(chatId)} \n\n Nome do cliente: ${chatName || 'não informado'}`
