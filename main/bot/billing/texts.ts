import type { InstanceSettings } from '../../../shared/settings.ts'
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
  unavailable: 'A consulta de faturas não está disponível no momento.',
  noneOverdue: 'Nenhuma fatura vencida foi encontrada em seu cadastro.',
  nonePending: 'Nenhuma fatura pendente foi encontrada em seu cadastro.',
}

/** Where no model recognises the wish for invoices, only the shop's own words do. */
export function askAgainLater({ INTENCAO_ASAAS, INTENCAO_ASAAS_COM_IA }: InstanceSettings): string {
  const request = INTENCAO_ASAAS_COM_IA ? 'peça as suas faturas de novo' : `escreva *${INTENCAO_ASAAS}*`
  return `Não conseguimos consultar as suas faturas agora. Daqui a alguns minutos, ${request}: não precisa enviar o documento outra vez.`
}

export const found = ({ name }: Customer): string =>
  `Cadastro localizado! \n\n*${name}*, por favor, aguarde mais um momento.`

export const overdueList = (payments: Payment[]): string =>
  `Encontramos as seguintes faturas vencidas:\n\n${payments.map(overdueLine).join('\n')}`

const overdueLine = (payment: Payment) =>
  withLink(`ID: ${payment.id}, Valor: ${money(payment.value)}, Vencimento: ${day(payment.dueDate)}`, payment)

const withLink = (line: string, { invoiceUrl }: Payment) => [line, invoiceUrl].filter(Boolean).join('\n')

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

const laterLine = (payment: Payment) => withLink(`- *${day(payment.dueDate)}*: ${money(payment.value)}`, payment)

export const pixCode = (payload: string): string => `*PIX copia e cola*: ${payload}`

export const boletoNumber = (number: string): string => `*Código do boleto*: ${number}`

/** What the staff reads, who can send the invoices by hand and mend the key. */
export const refusedKey = ({ chatId, chatName }: Turn): string =>
  `${customerNamed(chatName, chatId)}, pediu as suas faturas, mas o Asaas não aceitou a chave da loja. Confira a chave na tela ASAAS do Pexaro.`
