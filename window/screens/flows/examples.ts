import { chatIdOf } from '../../../shared/phone-numbers.ts'

const customer = '5511900000000'
const chatId = chatIdOf(customer)
const timestamp = '2027-01-04T13:00:00.000Z'

/** What a flow's address gets, for whoever builds the system behind it. */
export const examples = [
  {
    name: 'messages',
    body: {
      instanceId: 'default',
      chatId: customer,
      fromMe: false,
      messageType: 'conversation',
      timestamp: 1_799_067_600,
      pushName: 'Ana',
      message: { conversation: 'Vocês entregam hoje?' },
      fluxo: {
        id: '1799067000000',
        nome: 'Vendas',
        palavraChave: 'vendas',
        apenasWebhookSaida: false,
        gatilhoPorConversaIniciada: false,
      },
      key: { remoteJid: '100000000000000@lid', remoteJidAlt: chatId, id: '3EB0C431C26A1916E07E' },
    },
  },
  {
    name: 'appointments',
    remark: 'tipoEvento: "criado" | "cancelado" | "reagendado"',
    body: {
      instanceId: 'default',
      tipoNotificacao: 'agendamento',
      tipoEvento: 'criado',
      nomeAgendamento: 'Corte',
      data: '2027-01-05',
      horario: '14:30',
      googleMeet: 'https://meet.google.com/abc-defg-hij',
      campo1: 'Ana',
      campo2: 'Padaria Exemplo',
      campo3: 'Corte de cabelo',
      campo4: 'ana@example.com',
      chatId,
      eventId: 'abc123',
      timestamp,
    },
  },
  {
    name: 'summaries',
    body: {
      instanceId: 'default',
      tipoNotificacao: 'resumoConversa',
      resumo: 'Ana quer um bolo para sábado.',
      intencao1: 'Quer comprar',
      intencao2: 'Pede um orçamento',
      intencao3: 'Quer falar com uma pessoa',
      chatId,
      chatName: 'Ana',
      timestamp,
    },
  },
  {
    name: 'followUps',
    remark: 'tipoEvento: "optout" | "comprou"',
    body: {
      instanceId: 'default',
      tipoNotificacao: 'followUp',
      tipoEvento: 'optout',
      ultimoFollowUpData: '04/01/2027',
      ultimoFollowUpHora: '10:00:00',
      followUpFunilOptOut: true,
      followUpFunilComprou: false,
      chatId,
      chatName: 'Ana',
      timestamp,
    },
  },
] as const

/** What the system behind a flow posts to answer a customer. Posted as it stands, it sends him a short text file. */
export const answerExample = {
  apiKey: 'SEU_TOKEN',
  phone: customer,
  message: 'Seu pedido está a caminho!',
  arquivo: 'data:@file/plain;base64,UGVkaWRvIDEyMw0KMiBib2xvcyBkZSBjZW5vdXJhOiBSJCA5MCwwMA0K',
  desativarFluxo: false,
}

export const answerKeys = Object.keys(answerExample) as (keyof typeof answerExample)[]
