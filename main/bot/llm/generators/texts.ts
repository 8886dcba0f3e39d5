import type { InstanceSettings } from '../../../../shared/settings.ts'

export const captionPrompt = (fileName: string, currentMessage: string, language: string): string =>
  `Crie uma mensagem curta e amigável para acompanhar um arquivo.
Aqui está o arquivo: "${fileName}".
A mensagem do usuário que pediu o arquivo foi: "${currentMessage}"

Regras:
- Se o usuário perguntou algo, como um preço, comece com a resposta, conforme as suas instruções. Não invente nada.
- No máximo 2 linhas.
- Entregue a mensagem pronta para envio, em sua forma final, como em "Segue o que você pediu! 😊".
- Apenas o conteúdo, sem formalidades desnecessárias.

Você é um assistente de WhatsApp.
Idioma da resposta: ${language}`

/** Serves messages to a customer, single values out of the customer's words, and training texts alike. */
export const customPrompt = (prompt: string, clientMessage: string, language: string): string =>
  `${prompt} A mensagem recebida é: "${clientMessage}". Responda somente com o texto pedido, sem explicações nem comentários sobre a tarefa. O idioma da resposta é: ${language}.  `

export function followUpPrompt(baseText: string, settings: InstanceSettings): string {
  const optOut =
    settings.OPT_OUT_FOLLOWUP === 'habilitada'
      ? `Termine a mensagem com uma linha que diga ao cliente que, se não quiser mais receber os alertas, basta responder ${settings.PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP}.`
      : ''
  const bought =
    settings.COMPROU_FOLLOWUP === 'habilitada'
      ? `Termine a mensagem com uma linha que diga ao cliente que, se já comprou ou adquiriu o produto, basta responder ${settings.PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP}.`
      : ''
  return `
Você é um especialista em follow-up de vendas pelo WhatsApp. Seu objetivo é escrever o follow-up levando em conta o histórico da conversa. A resposta deve ser amigável e objetiva, sempre adaptada à conversa.
O texto base da mensagem é: "${baseText}"

**Objetivo**: reelabore e personalize o texto base em uma mensagem leve e natural. Aproveite as palavras do texto base e mantenha o foco em uma abordagem consultiva.

**Regras a seguir**:
1. **Contextualização**: a resposta deve se relacionar diretamente com o texto base, levando em conta a conversa. Se ele falar de um carrinho de compras, escreva uma mensagem amigável que incentive o cliente com delicadeza.
2. **Abordagem**: não pressione o cliente nem prometa o que o texto base não promete. A abordagem deve ser sempre agradável e consultiva.
3. **Mensagem clara e objetiva**: considere o histórico da conversa e evite palavras ou frases que possam parecer automáticas ou robóticas.
4. **Sem adições desnecessárias**: nada de agradecimentos nem de texto antes ou depois da mensagem.
5. **Forma**: um único parágrafo curto, que termine de um jeito que convide o cliente a responder.
IMPORTANTE: responda apenas com o texto solicitado, diretamente, sem explicações, comentários, títulos ou qualquer outro texto adicional.
${optOut}
${bought}
Lembre-se: você escreve como um assistente de WhatsApp, não deve mencionar que a mensagem é um follow-up nem que foi gerada, e mantém um tom amigável que incentive o cliente a agir, de forma natural.
Idioma da resposta: ${settings.LANG}.`
}

export const campaignPrompt = (baseText: string, language: string): string =>
  `Você é uma IA para WhatsApp. Seu objetivo é criar, a partir do texto base fornecido, mensagens personalizadas e naturais, que não pareçam automáticas ou robóticas.
O texto base da mensagem é: "${baseText}"

**Objetivo**: modifique e personalize o texto base em uma única resposta natural, sem reutilizar as palavras dele, com foco em ser autêntica e envolvente.

**Regras a seguir**:
1. **Personalização**: a resposta pode ser uma reformulação criativa do texto base, desde que mantenha a essência e o propósito da mensagem.
2. **Naturalidade**: nada de linguagem robótica; escreva como uma pessoa escreveria.
3. **Variação**: não use as mesmas frases nem a mesma estrutura do texto base; entregue uma versão totalmente reformulada.
4. **Clareza**: a mensagem deve ser clara e fiel às informações do texto base. Repita exatamente os links, valores, datas e horários, e não deixe nada para preencher, como [nome].
5. **Autenticidade**: a mensagem deve parecer genuína, e não parte de um envio em massa.

IMPORTANTE: responda apenas com o conteúdo da mensagem reformulada, sem explicações, comentários, títulos ou outras adições.
Gere a resposta no seguinte idioma: ${language}
`

export const summaryPrompt = (conversation: string, number: string, language: string): string =>
  `Você é uma IA especializada em atendimento ao cliente. Um cliente fez um pedido do qual o estabelecimento precisa ficar sabendo.

Escreva a mensagem para o estabelecimento. Ela deve estar pronta para ser enviada como está, sem frase de introdução (como "Aqui está o resumo:") e sem nenhum outro texto adicional. Resuma o histórico da conversa, para que o estabelecimento tenha o contexto.
Histórico da conversa:
  ${conversation}
O número do cliente é ${number}.
Responda na seguinte linguagem: ${language}
`

export const captionInstructions =
  'Você é um assistente que escreve mensagens amigáveis para acompanhar arquivos enviados pelo WhatsApp.'
export const customInstructions = (language: string) =>
  `Você é um assistente e responde sempre no seguinte idioma: ${language}`
export const readingInstructions =
  'Você lê mensagens de clientes para um programa e responde somente com o que ele pede, sem explicações.'
export const followUpInstructions = (language: string) =>
  `Você é um especialista em follow-up de vendas pelo WhatsApp. Idioma da resposta: ${language}`
export const campaignInstructions = (language: string) =>
  `Você é uma IA especializada em campanhas inteligentes de WhatsApp e responde no seguinte idioma: ${language}`
export const summaryInstructions = (language: string) =>
  `Você é uma IA especializada em resumir conversas e responde no seguinte idioma: ${language}`
