export interface OptionQuestion {
  /** What the model is to find out about the message. */
  question: string
  whenSo: string
  whenNot: string
  confidence: string
}

/** Short answers and corrections mean something only together with what the shop has said. */
const after = (before?: string): string =>
  before
    ? `\nAntes dela, a loja escreveu: "${before.replaceAll('"', "'")}"\nIsso só conta quando a mensagem responde a isso ou o corrige: sim, quinta de manhã, errei o dia. Quem só recusa ou só confirma que vem não pede nada; mas "não" a "Confirma o horário?" ou a "NÃO para cancelar" quer cancelar.\n`
    : ''

export interface Options {
  message: string
  /** The options by position; a position may be empty. */
  prompts: string[]
  /** What the customer had read from the shop before. */
  before?: string
  /** What else has to be known of the message. */
  facts?: (string | false)[]
}

/** Asks which of the numbered options a message means; a gap in the list stays an empty line. */
export const optionPrompt = (asked: OptionQuestion, { message, prompts, before, facts = [] }: Options): string =>
  `Analise a mensagem do usuário a seguir e determine se ela ${asked.question}:
Mensagem do usuário: "${message}"
${after(before)}${facts
  .map(fact => fact && `\n${fact}\n`)
  .filter(Boolean)
  .join('')}
Regras para a resposta:
1. Se a mensagem ${asked.whenSo}, responda APENAS com o índice do prompt mais adequado e a confiança. ${asked.confidence}
2. Se a mensagem ${asked.whenNot}, responda exatamente "-1,0".
3. NÃO inclua nenhuma explicação nem outro texto além do formato especificado.

Lista de prompts disponíveis para correspondência:
${Array.from(prompts, (option, index) => (option === undefined ? '' : `${index}: ${option}`)).join('\n')}`

// The two forms in which a reply can say how sure the model is: "2,0.95" and "2,95".
const asNumber = 'Use o formato índice,confiança, com a confiança de 0 a 1, sem espaços (exemplo: 2,0.95).'
const asDecimals =
  'Use o formato "índice,confiança", com a confiança em dois dígitos, sem ponto: 95 significa 95% de certeza, e um único 1 significa certeza total (exemplo: 2,95).'

export const optionQuestions = {
  file: {
    question:
      'pede claramente algum arquivo, documento ou informação que possa corresponder a um dos prompts listados abaixo',
    whenSo: 'pedir um arquivo, um documento ou uma informação específica que um dos prompts disponíveis atenda',
    whenNot: 'não corresponder claramente a nenhum deles',
    confidence: asNumber,
  },
  intent: {
    question: 'corresponde claramente a um dos prompts listados abaixo',
    whenSo: 'corresponder a um dos prompts disponíveis',
    whenNot: 'for apenas uma saudação ou um agradecimento, ou se nada nela corresponder claramente a um prompt',
    confidence: asDecimals,
  },
  billing: {
    question: 'contém um pedido que possa corresponder a um dos prompts listados abaixo',
    whenSo: 'contiver um pedido que possa corresponder a um dos prompts disponíveis',
    whenNot: 'for um agradecimento ou não contiver um pedido',
    confidence: asDecimals,
  },
} satisfies Record<string, OptionQuestion>

export const matchingInstructions =
  'Você é um assistente especializado em analisar a correspondência entre mensagens e prompts. Responda exatamente no formato solicitado: índice e confiança separados por vírgula, ou -1,0 quando nenhum prompt corresponder.'

export const bookingPrompt = (message: string, before?: string): string =>
  `Analise a seguinte mensagem do cliente:
"${message}"
${after(before)}
IMPORTANTE: uma mensagem que é apenas uma saudação (oi, olá, bom dia, tudo bem) ou conversa casual pertence à categoria 0.

Quando a mensagem expressa uma intenção sobre agendamentos ou pergunta por um agendamento ("tem horário amanhã?", "posso mudar o meu horário?"), em qual das categorias abaixo ela se encaixa? Responda apenas com o número correspondente:
1-Agendar um novo horário (agendar, marcar, reservar)
2-Consultar um agendamento existente (consultar, ver, confirmar o meu horário)
3-Cancelar um agendamento (cancelar, desmarcar)
4-Reagendar um agendamento (reagendar, remarcar, mudar o horário)
0-Não relacionado a agendamentos (saudações, conversa casual, outras perguntas)

Escolha uma categoria de 1 a 4 somente quando a mensagem mostrar uma intenção CLARA sobre agendamentos.`

export const bookingInstructions =
  'Você é um assistente especializado em classificar mensagens sobre agendamentos. Responda apenas com o número da categoria correspondente. Classifique saudações simples como 0.'
