import type { Customer, Payment } from './service.ts'
import type { Texts } from './texts.ts'

const reais = new Intl.NumberFormat('pt-BR', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
const money = (value: number): string => `R$ ${reais.format(value)}`

/** "2026-12-21" as people write it. */
const day = (date: string): string => date.split('-').reverse().join('/')

const withLink = (line: string, { invoiceUrl }: Payment): string => [line, invoiceUrl].filter(Boolean).join('\n')

export function overdueList(texts: Texts, payments: Payment[]): string {
  const lines = payments.map(payment => {
    const { id, value, dueDate } = payment
    return withLink(`ID: ${id}, ${texts.value}: ${money(value)}, ${texts.dueDate}: ${day(dueDate)}`, payment)
  })
  return `${texts.overdue}\n\n${lines.join('\n')}`
}

export function pendingInvoice(texts: Texts, { name }: Customer, payment: Payment): string {
  const { invoiceNumber, value, dueDate, invoiceUrl } = payment
  const entries = [
    [texts.number, invoiceNumber],
    [texts.name, name],
    [texts.value, money(value)],
    [texts.dueDate, day(dueDate)],
    [texts.link, invoiceUrl],
  ]
  const lines = entries.filter(([, content]) => content).map(([label, content]) => `- *${label}*: ${content}\n`)
  return `${texts.pending}\n\n${lines.join('')}`
}

export function laterInvoices(texts: Texts, payments: Payment[]): string {
  const lines = payments.map(payment => withLink(`- *${day(payment.dueDate)}*: ${money(payment.value)}`, payment))
  return `${texts.later}\n\n${lines.join('\n')}`
}
