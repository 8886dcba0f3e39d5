import type { InstanceSettings } from '../../../shared/settings.ts'
import { byLanguage } from '../util/index.ts'

export const textsOf = byLanguage({
  pt: {
    whichDocument: 'Olá! Por favor, informe o seu CPF ou CNPJ para verificarmos em nosso cadastro.',
    noDocument:
      'Não encontrei um CPF ou CNPJ na sua mensagem. Por favor, envie somente o número, por exemplo 123.456.789-09.',
    documentAgain: 'E para ver as suas faturas, é só mandar o seu CPF ou CNPJ.',
    withoutDocument:
      'Sem o CPF ou o CNPJ não consigo encontrar as suas faturas por aqui. Em breve alguém da nossa equipe fala com você.',
    takeYourTime: 'Sem pressa! Quando encontrar o número, é só mandar por aqui.',
    anotherTime: 'Tudo bem, fica para outra hora. 😊',
    checking: 'Aguarde um momento enquanto verificamos o seu documento em nosso cadastro.',
    found: (name: string) => `Cadastro localizado! \n\n*${name}*, por favor, aguarde mais um momento.`,
    notFound:
      'Não encontramos nenhum cadastro com o CPF ou CNPJ informado. Por favor, confira o número e envie de novo.',
    unavailable: 'A consulta de faturas não está disponível no momento.',
    leftToStaff: 'A consulta de faturas não está disponível no momento. Em breve alguém da nossa equipe fala com você.',
    /** Where no model recognises the wish for invoices, only the shop's own words do. */
    askAgainLater: ({ INTENCAO_ASAAS, INTENCAO_ASAAS_COM_IA }: InstanceSettings) =>
      `Não conseguimos consultar as suas faturas agora. Daqui a alguns minutos, ${INTENCAO_ASAAS_COM_IA ? 'peça as suas faturas de novo' : `escreva *${INTENCAO_ASAAS}*`}: não precisa enviar o documento outra vez.`,
    noneOverdue: 'Nenhuma fatura vencida foi encontrada em seu cadastro.',
    nonePending: 'Nenhuma fatura pendente foi encontrada em seu cadastro.',
    overdue: 'Encontramos as seguintes faturas vencidas:',
    pending: 'Fatura pendente:',
    later: 'As suas próximas faturas:',
    number: 'Número da fatura',
    name: 'Nome',
    value: 'Valor',
    dueDate: 'Vencimento',
    link: 'Link para pagamento',
    pix: 'PIX copia e cola',
    boleto: 'Código do boleto',
    /** What the staff reads, who can send the invoices by hand and mend the key. */
    hasNoDocument: 'Um cliente pediu as suas faturas e não informou CPF nem CNPJ. Ele espera por vocês.',
    refusedKey:
      'Um cliente pediu as suas faturas, mas o Asaas não aceitou a chave da loja. Confira a chave na tela ASAAS do Pexaro.',
  },
  en: {
    whichDocument: 'Hello! Please tell us your CPF or CNPJ, so that we can look you up in our records.',
    noDocument: 'I could not find a CPF or CNPJ in your message. Please send just the number, such as 123.456.789-09.',
    documentAgain: 'And to see your invoices, just send your CPF or CNPJ.',
    withoutDocument:
      'Without a CPF or CNPJ I cannot find your invoices here. Someone from our team will talk to you soon.',
    takeYourTime: 'No hurry! Just send the number here when you have found it.',
    anotherTime: 'All right, another time then. 😊',
    checking: 'Just a moment while we look up your document in our records.',
    found: name => `We have found you! \n\n*${name}*, just one more moment, please.`,
    notFound: 'We found nobody with this CPF or CNPJ. Please check the number and send it again.',
    unavailable: 'Invoices cannot be looked up at the moment.',
    leftToStaff: 'Invoices cannot be looked up at the moment. Someone from our team will talk to you soon.',
    askAgainLater: ({ INTENCAO_ASAAS, INTENCAO_ASAAS_COM_IA }) =>
      `We could not look up your invoices now. In a few minutes, ${INTENCAO_ASAAS_COM_IA ? 'ask for them again' : `write *${INTENCAO_ASAAS}*`}: you need not send your document again.`,
    noneOverdue: 'You have no overdue invoices.',
    nonePending: 'You have no open invoices.',
    overdue: 'These invoices are overdue:',
    pending: 'Open invoice:',
    later: 'Your next invoices:',
    number: 'Invoice number',
    name: 'Name',
    value: 'Amount',
    dueDate: 'Due date',
    link: 'Payment link',
    pix: 'PIX code',
    boleto: 'Boleto number',
    hasNoDocument: 'A customer asked for their invoices and gave no CPF or CNPJ. They are waiting for you.',
    refusedKey:
      'A customer asked for their invoices, but Asaas did not accept the shop’s key. Check the key in Pexaro, on the ASAAS screen.',
  },
  es: {
    whichDocument: '¡Hola! Por favor, indícanos tu CPF o CNPJ para buscarte en nuestro registro.',
    noDocument: 'No encontré un CPF o CNPJ en tu mensaje. Por favor, envía solo el número, por ejemplo 123.456.789-09.',
    documentAgain: 'Y para ver tus facturas, solo envía tu CPF o CNPJ.',
    withoutDocument:
      'Sin el CPF o el CNPJ no puedo encontrar tus facturas por aquí. Pronto alguien de nuestro equipo hablará contigo.',
    takeYourTime: '¡Sin prisa! Cuando encuentres el número, envíalo por aquí.',
    anotherTime: 'Está bien, lo dejamos para otro momento. 😊',
    checking: 'Espera un momento mientras buscamos tu documento en nuestro registro.',
    found: name => `¡Te encontramos! \n\n*${name}*, espera un momento más, por favor.`,
    notFound: 'No encontramos a nadie con este CPF o CNPJ. Por favor, revisa el número y envíalo de nuevo.',
    unavailable: 'La consulta de facturas no está disponible en este momento.',
    leftToStaff:
      'La consulta de facturas no está disponible en este momento. Pronto alguien de nuestro equipo hablará contigo.',
    askAgainLater: ({ INTENCAO_ASAAS, INTENCAO_ASAAS_COM_IA }) =>
      `No pudimos consultar tus facturas ahora. En unos minutos, ${INTENCAO_ASAAS_COM_IA ? 'pídelas de nuevo' : `escribe *${INTENCAO_ASAAS}*`}: no hace falta que envíes tu documento otra vez.`,
    noneOverdue: 'No tienes facturas vencidas.',
    nonePending: 'No tienes facturas pendientes.',
    overdue: 'Encontramos estas facturas vencidas:',
    pending: 'Factura pendiente:',
    later: 'Tus próximas facturas:',
    number: 'Número de la factura',
    name: 'Nombre',
    value: 'Monto',
    dueDate: 'Vencimiento',
    link: 'Enlace de pago',
    pix: 'Código PIX',
    boleto: 'Código del boleto',
    hasNoDocument: 'Un cliente pidió sus facturas y no indicó CPF ni CNPJ. Los espera.',
    refusedKey:
      'Un cliente pidió sus facturas, pero Asaas no aceptó la clave de la tienda. Revisa la clave en la pantalla ASAAS de Pexaro.',
  },
})
