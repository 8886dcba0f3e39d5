const customer = '5511900000000'
const chatId = `${customer}@s.whatsapp.net`
const timestamp = '2027-01-04T13:00:00.000Z'

/** What a flow's address gets, for whoever builds the system behind it. */
export const examples = [
  {
    title: 'Webhook de Mensagens',
    text: 'Enviado quando uma mensagem é recebida no fluxo',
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
    title: 'Webhook de Agendamentos',
    text: 'Enviado quando agendamento é criado, cancelado ou reagendado',
    remark: 'tipoEvento: "criado", "cancelado" ou "reagendado"',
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
    title: 'Webhook de Resumo de Conversa',
    text: 'Enviado quando um resumo de conversa é gerado pela IA',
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
    title: 'Webhook de Follow-Up',
    text: 'Enviado quando cliente faz opt-out ou confirma compra no funil',
    remark: 'tipoEvento: "optout" ou "comprou"',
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
]

/** What the system behind a flow posts to answer a customer. */
export const answerExample = {
  apiKey: 'SEU_TOKEN',
  phone: customer,
  message: 'Seu pedido está a caminho!',
  arquivo: 'data:@file/pdf;base64,JVBERi0xLjcK',
  desativarFluxo: false,
}

export const answerRemarks: Record<keyof typeof answerExample, string> = {
  apiKey: 'Token gerado acima',
  phone: `Número com DDI (ex: ${customer})`,
  message: 'Texto da mensagem (ou legenda se houver arquivo)',
  arquivo: '(opcional) Data URL com base64 (suporta PDF, DOCX, XLSX, PPTX, TXT, imagens)',
  desativarFluxo: '(opcional) Se true, desativa o fluxo para este número',
}
