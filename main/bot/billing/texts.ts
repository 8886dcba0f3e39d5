import { customerNamed } from '../notices/index.ts'
import type { Turn } from '../turn.ts'
import type { Customer, Payment } from './service.ts'

const reais = new Intl.NumberFormat('pt-BR', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
const money = (value: unknown): string => `R$ ${reais.format(Number(value))}`

/** "2026-12-21" as people write it. */
const day = (date: string): string => date.split('-').reverse().join('/')

export const texts = {
  whichDocument: 'Olá! Por favor, informe o seu CPF ou CNPJ para verificarmos em nosso cadastro.',
  noDocument:
    'Não encontrei um CPF ou CNPJ na sua mensagem. Por favor, envie somente o número, por exemplo 123.456.789-09.',
  checking: 'Aguarde um momento enquanto verificamos o seu documento em nosso cadastro.',
  notFound: 'Não encontramos nenhum cadastro com o CPF ou CNPJ informado. Por favor, confira o número e envie de novo.',
  tryAgain: 'Não conseguimos consultar as suas faturas agora. Por favor, envie o seu CPF ou CNPJ de novo.',
  unavailable: 'A consulta de faturas não está disponível no momento.',
  noneOverdue: 'Nenhuma fatura vencida foi encontrada em seu cadastro.',
  nonePending: 'Nenhuma fatura pendente foi encontrada em seu cadastro.',
}

export const found = ({ name }: Customer): string =>
  `Cadastro localizado! \n\n*${name}*, por favor, aguarde mais um momento.`

export const overdueList = (payments: Payment[]): string =>
  `Encontramos as seguintes faturas vencidas:\n\n${payments.map(overdueLine).join('')}`

const overdueLine = ({ id, value, dueDate }: Payment) =>
  `ID: ${id}, Valor: ${money(value)}, Vencimento: ${day(dueDate)}\n`

export function pendingInvoice({ name }: Customer, { invoiceNumber, value, dueDate, invoiceUrl }: Payment): string {
  const entries = [
    ['Número da fatura', invoiceNumber],
    ['Nome', name],
    ['Valor', money(value)],
    ['Vencimento', day(dueDate)],
    ['Link para pagamento', invoiceUrl],
  ]
  const lines = entries.filter(([, content]) => content).map(([label, content]) => `- *${label}*: ${content}\n`)
  return `Fatura pendente:\n\n${lines.join('')}`
}

export const laterInvoices = (payments: Payment[]): string =>
  `As suas próximas faturas:\n\n${payments.map(laterLine).join('\n')}`

const laterLine = ({ value, dueDate, invoiceUrl }: Payment) =>
  [`- *${day(dueDate)}*: ${money(value)}`, invoiceUrl].filter(Boolean).join('\n')

export const pixCode = (payload: string): string => `*PIX copia e cola*: ${payload}`

export const boletoNumber = (number: string): string => `*Código do boleto*: ${number}`

/** What the staff reads, who can send the invoices by hand and mend the key. */
export const refusedKey = ({ chatId, chatName }: Turn): string =>
  `${customerNamed(chatName, chatId)}, pediu as suas faturas, mas o Asaas não aceitou a chave da loja. Confira a chave na tela ASAAS do Pexaro.`
