import { dayAsRead, spokenLanguage } from '../util/index.ts'
import type { Customer, Payment } from './service.ts'
import { textsOf } from './texts.ts'

/** "R$ 1.129,90", or "R$ 1,129.90" where people speak English. */
function money(instanceId: string, value: number): string {
  const language = spokenLanguage(instanceId) === 'en' ? 'en' : 'pt-BR'
  return `R$ ${value.toLocaleString(language, { minimumFractionDigits: 2, maximumFractionDigits: 2 })}`
}

const withLink = (line: string, { invoiceUrl }: Payment): string => [line, invoiceUrl].filter(Boolean).join('\n')

export function overdueList(instanceId: string, payments: Payment[]): string {
  const texts = textsOf(instanceId)
  const lines = payments.map(payment => {
    const { id, value, dueDate } = payment
    return withLink(
      `ID: ${id}, ${texts.value}: ${money(instanceId, value)}, ${texts.dueDate}: ${dayAsRead(instanceId, dueDate)}`,
      payment,
    )
  })
  return `${texts.overdue}\n\n${lines.join('\n')}`
}

export function pendingInvoice(instanceId: string, { name }: Customer, payment: Payment): string {
  const texts = textsOf(instanceId)
  const { invoiceNumber, value, dueDate, invoiceUrl } = payment
  const entries = [
    [texts.number, invoiceNumber],
    [texts.name, name],
    [texts.value, money(instanceId, value)],
    [texts.dueDate, dayAsRead(instanceId, dueDate)],
    [texts.link, invoiceUrl],
  ]
  const lines = entries.filter(([, content]) => content).map(([label, content]) => `- *${label}*: ${content}\n`)
  return `${texts.pending}\n\n${lines.join('')}`
}

export function laterInvoices(instanceId: string, payments: Payment[]): string {
  const lines = payments.map(payment =>
    withLink(`- *${dayAsRead(instanceId, payment.dueDate)}*: ${money(instanceId, payment.value)}`, payment),
  )
  return `${textsOf(instanceId).later}\n\n${lines.join('\n')}`
}
