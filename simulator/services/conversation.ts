import type { FileKind } from './files.ts'

type Reply = string | ((message: string, instructions: string) => string | undefined)

/** The application's own prompts, then what customers say; the first row that fits and has something to say answers. */
const situations: [fits: RegExp, Reply][] = [
  [/-1,0/, prompt => nameOption(prompt)],
  [/(apenas|somente|só) (com )?o número/i, prompt => nameBookingWish(quoted(prompt)[0] ?? prompt)],
  [/HH:mm/i, prompt => findTime(quoted(prompt)[0] ?? prompt)],
  [/texto[- ]base/i, prompt => quoted(prompt).sort((a, b) => b.length - a.length)[0]],
  [/"[^"]+\.\w{3,4}"/, 'Aqui está o arquivo que você pediu. 😊'],
  [/histórico da conversa/i, 'O cliente pediu atendimento e aguarda um retorno.'],
  [/(idioma|linguagem|língua)\b.*:/i, prompt => withoutInstructions(prompt)],
  [/obrigad[ao]|valeu/i, 'Por nada! Se precisar de mais alguma coisa, é só chamar. 😊'],
  [/^\W*(oi+|ol[áa]|bom dia|boa tarde|boa noite)\b.{0,15}$/i, 'Olá! Como posso ajudar?'],
  [/./s, (message, instructions) => lookUp(message, instructions)],
  [/preço|valor|quanto/i, 'Claro! De qual produto você quer saber o preço?'],
  [/abre|fecha|aberto|horário/i, 'Atendemos de segunda a sexta, das 9h às 18h.'],
  [/entrega|frete/i, 'Fazemos entregas, sim! Qual é o seu CEP?'],
  [/^/, 'Entendi! Pode me contar um pouco mais para eu ajudar?'],
]

/** What a model says when nobody has scripted it: short, in Portuguese, and fitting what was asked. */
export function converse(prompt: string, instructions: string): string {
  const message = withoutFrame(prompt)
  for (const [fits, reply] of situations) {
    const answer = fits.test(message) && (typeof reply === 'string' ? reply : reply(message, instructions))
    if (answer) return answer
  }
  return ''
}

const aboutFiles: Record<FileKind, string> = {
  picture: 'Recebi a sua imagem! Como posso ajudar com ela?',
  document: 'Recebi o seu documento! Como posso ajudar com ele?',
  video: 'Recebi o seu vídeo! Como posso ajudar com ele?',
  audio: 'Olá! Gostaria de mais informações, por favor.',
}

/** For a recording this is what it says, when its words cannot be told. */
export const aboutFile = (kind: FileKind) => aboutFiles[kind]

/** The application tells the model when a message came in; the message follows, sometimes in quotes. */
function withoutFrame(prompt: string): string {
  const [, framed] = /\d\d:\d\d:\d\d\W*?(?:: |"|\n)([\s\S]*)/.exec(prompt) ?? []
  return framed?.replace(/"\n\n[^"]*$/, '') ?? prompt
}

const quoted = (text: string) => [...text.matchAll(/"([^"]+)"/g)].map(([, words]) => words!)

function nameOption(prompt: string): string {
  const options = [...prompt.matchAll(/^(\d+): (.+)$/gm)]
  const option =
    options[
      closest(
        quoted(prompt)[0] ?? '',
        options.map(([, , text]) => text!),
      )
    ]
  return option ? `${option[1]},1` : '-1,0'
}

const bookingWishes: [RegExp, string][] = [
  [/cancel|desmarc/i, '3'],
  [/reagend|remarc|mudar/i, '4'],
  [/consultar|meus? (agendamento|horário)/i, '2'],
  [/agend|marcar|reserv/i, '1'],
]

const nameBookingWish = (message: string) => bookingWishes.find(([fits]) => fits.test(message))?.[1] ?? '0'

function findTime(message: string): string | undefined {
  const [, hour, minutes = '00'] = /\b([01]?\d|2[0-3])(?::|h)([0-5]\d)?/i.exec(message) ?? []
  return hour && `${hour.padStart(2, '0')}:${minutes}`
}

/** Leaves what the customer is to be told of a prompt that tells the model how to say it. */
function withoutInstructions(prompt: string): string {
  const sentences = prompt.split(/(?<=[.!?:])\s+|\n/)
  return sentences
    .filter(sentence => !/você é|assistente|respond|resposta|saudaç|idioma|linguagem|língua|mensagem/i.test(sentence))
    .map(sentence => sentence.replace(/^(informe|diga|avise|explique|mostre)( ao cliente)?( que)?:? */i, ''))
    .join('\n')
    .trim()
}

/** The sentence of the owner's instructions that speaks of the same thing as the customer. */
function lookUp(message: string, instructions: string): string | undefined {
  const facts = instructions
    .split(/(?<=[.!?])\s+|\n/)
    .filter(sentence => !/você|respond|respost|client|token/i.test(sentence))
  return facts[closest(message, facts)]?.trim()
}

/** The position of the text that shares the most words with the message; -1 when none shares any. */
function closest(message: string, texts: string[]): number {
  const words = wordsIn(message)
  const shared = texts.map(text => wordsIn(text).intersection(words).size)
  return shared.indexOf(Math.max(1, ...shared))
}

const EMPTY_WORDS =
  /^(que|qual|quais|como|com|por|para|uma|dos|das|você|vocês|quer|quero|quanto|tem|isso|favor|gostaria|não|sim)$/

/** The words that carry meaning, by their first letters, so that "preço" meets "preços". */
const wordsIn = (text: string) =>
  new Set(
    (text.toLowerCase().match(/\p{L}{3,}/gu) ?? [])
      .filter(word => !EMPTY_WORDS.test(word))
      .map(word => word.slice(0, 5)),
  )
