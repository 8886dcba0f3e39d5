import { closest, sentencesOf } from './likeness.ts'
import { wordsInPdf } from './pdf.ts'
import { answers, askedIn } from './understanding.ts'
import { wordsOf } from './words.ts'

const smallTalk: [fits: RegExp, reply: string][] = [
  [/obrigad[ao]|valeu/i, 'Por nada! Se precisar de mais alguma coisa, é só chamar. 😊'],
  [/^\W*(oi+|ol[áa]|bom dia|boa tarde|boa noite)\b.{0,15}$/i, 'Olá! Como posso ajudar?'],
]
const otherwise: typeof smallTalk = [
  [/preço|valor|quanto/i, 'Claro! De qual produto você quer saber o preço?'],
  [/abre|fecha|aberto|horário/i, 'Para qual dia você gostaria de saber?'],
  [/entrega|frete/i, 'Claro! Qual é o seu CEP?'],
]

const replyFrom = (table: typeof smallTalk, message: string) => table.find(([fits]) => fits.test(message))?.[1]

/** What a model says to a customer when nobody has scripted it: short, in Portuguese, and fitting what he wrote. */
export function converse(prompt: string, instructions = ''): string {
  const message = withoutFrame(prompt)
  return (
    replyFrom(smallTalk, message) ||
    lookUp(message, instructions) ||
    replyFrom(otherwise, message) ||
    'Entendi! Pode me contar um pouco mais para eu ajudar?'
  )
}

/** The application tells the model when a message came in; the message follows, sometimes in quotes. */
function withoutFrame(prompt: string): string {
  const [, quoted] = /\d\d:\d\d:\d\d[^\w"]*"([\s\S]*)"\n\n[^"]*$/.exec(prompt) ?? []
  const [, framed] = /\d\d:\d\d:\d\d: ([\s\S]*?)(?:\n\nResponda no idioma: .*)?$/.exec(prompt) ?? []
  const [, spoken] = /mensagem de voz: "([\s\S]*)"/i.exec(prompt) ?? []
  return (spoken ?? quoted ?? framed ?? prompt).replace(remarks, '')
}

/** Lines in brackets tell the model of files, quotations and the shop. */
const remarks = /^\[.*\]\n?/gm

/** The sentence of the owner's instructions that speaks of the same thing as the customer. */
function lookUp(message: string, instructions: string): string | undefined {
  const facts = sentencesOf(instructions).filter(
    sentence => !/você|respond|respost|client|token|informaç/i.test(sentence),
  )
  return facts[closest(message, facts)]
}

/** A file that a request brings. */
export interface SeenFile {
  kind: 'picture' | 'document' | 'video'
  bytes: Buffer
}

const kinds = { picture: 'a imagem', document: 'o documento', video: 'o vídeo' }

/** What this world has made says what it shows; of any other file a model sees nothing but what it is. */
const nameOf = ({ kind, bytes }: SeenFile): string => {
  const shown = wordsOf(bytes) ?? wordsInPdf(bytes)
  return shown ? `${kinds[kind]} "${shown}"` : kinds[kind]
}

/** The documents of which the prompt brings the words. */
const readIn = (prompt: string): string[] =>
  [...prompt.matchAll(/^\[.+\]\n"""\n([\s\S]*?)\n"""$/gm)].map(([, text]) => {
    const words = text!.replace(/<[^>]*>/g, ' ').replace(/\s+/g, ' ')
    return `o documento "${words.trim().slice(0, 80)}"`
  })

/** What a model says to a request: to a question of the application, or to a customer and his files. */
export function answerTo(text: string, instructions = '', files: SeenFile[] = []): string {
  const asked = askedIn(instructions)
  if (asked === 'picture') return files.map(nameOf).join(' e ').replaceAll('"', '')
  if (asked) return answers[asked](text, instructions)
  const shown = [...files.map(nameOf), ...readIn(text)].join(' e ')
  const reply = converse(text, instructions)
  return shown ? `Recebi ${shown}! ${reply}` : reply
}

/** Recordings of this world carry their words; any other is taken for a customer's usual question. */
export const transcribe = (recording: Buffer) => wordsOf(recording) ?? 'Olá! Gostaria de mais informações, por favor.'
