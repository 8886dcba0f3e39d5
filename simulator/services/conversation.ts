import { closest, sentencesOf } from './likeness.ts'
import { answerPrompt } from './prompts.ts'
import { wordsOf } from './words.ts'

const smallTalk: [fits: RegExp, reply: string][] = [
  [/obrigad[ao]|valeu/i, 'Por nada! Se precisar de mais alguma coisa, é só chamar. 😊'],
  [/^\W*(oi+|ol[áa]|bom dia|boa tarde|boa noite)\b.{0,15}$/i, 'Olá! Como posso ajudar?'],
]
const questions: typeof smallTalk = [
  [/preço|valor|quanto/i, 'Claro! De qual produto você quer saber o preço?'],
  [/abre|fecha|aberto|horário/i, 'Para qual dia você gostaria de saber?'],
  [/entrega|frete/i, 'Claro! Qual é o seu CEP?'],
]

const replyFrom = (table: typeof smallTalk, message: string) => table.find(([fits]) => fits.test(message))?.[1]

/** What a model says when nobody has scripted it: short, in Portuguese, and fitting what was asked. */
export function converse(prompt: string, instructions = ''): string {
  const message = withoutFrame(prompt)
  return (
    answerPrompt(message) ||
    replyFrom(smallTalk, message) ||
    lookUp(message, instructions) ||
    replyFrom(questions, message) ||
    'Entendi! Pode me contar um pouco mais para eu ajudar?'
  )
}

/** The application tells the model when a message came in; the message follows, sometimes in quotes. */
function withoutFrame(prompt: string): string {
  const [, quoted] = /\d\d:\d\d:\d\d[^\w"]*"([\s\S]*)"\n\n[^"]*$/.exec(prompt) ?? []
  const [, framed] = /\d\d:\d\d:\d\d: ([\s\S]*)/.exec(prompt) ?? []
  const message = quoted ?? framed ?? prompt
  return aboutPicture.exec(message)?.[1] ?? spoken.exec(message)?.[1] ?? message
}

/** What the customer wrote with a picture; without that, what the picture shows. */
const aboutPicture = /imagem recebida[\s\S]*(?:este texto|para você): (.*)/i
const spoken = /mensagem de voz: "([\s\S]*)"/i

/** The sentence of the owner's instructions that speaks of the same thing as the customer. */
function lookUp(message: string, instructions: string): string | undefined {
  const facts = sentencesOf(instructions).filter(
    sentence => !/você|respond|respost|client|token|informaç/i.test(sentence),
  )
  return facts[closest(message, facts)]
}

export const aboutFile = {
  picture: 'Recebi a sua imagem! Como posso ajudar com ela?',
  document: 'Recebi o seu documento! Como posso ajudar com ele?',
  video: 'Recebi o seu vídeo! Como posso ajudar com ele?',
}

/** Recordings of this world carry their words; any other is taken for a customer's usual question. */
export const transcribe = (recording: Buffer) => wordsOf(recording) ?? 'Olá! Gostaria de mais informações, por favor.'
