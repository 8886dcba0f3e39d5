import { closest, sentencesOf } from './likeness.ts'
import { attend } from './receptionist.ts'
import { isReading, understand } from './understanding.ts'

/** The application's own prompts and their answers; without one the prompt is answered like a customer's message. */
const prompts: [fits: RegExp, answer: (prompt: string) => string | undefined][] = [
  [/-1,0/, nameOption],
  [/\b(responda|retorne)\b.*(apenas|somente|só) (com )?o número/i, nameBookingWish],
  [/material de treinamento/i, prompt => /recebida é: "([\s\S]*)"/.exec(prompt)?.[1]],
  [/texto[- ]base/i, prompt => quoted(prompt).sort((a, b) => b.length - a.length)[0]],
  [/"[^"@]+\.\w{3,4}"/, () => 'Aqui está o arquivo que você pediu. 😊'],
  [/histórico da conversa/i, () => 'O cliente pediu atendimento e aguarda um retorno.'],
  [/\bagend.*\bmensagem (recebida|do cliente) é:/is, attend],
  [/transcri|áudio|voz/i, () => undefined],
  [/(idioma|linguagem|língua)\b.*:/i, withoutDirections],
]

export const answerPrompt = (prompt: string) =>
  isReading(prompt) ? understand(prompt) : prompts.find(([fits]) => fits.test(prompt))?.[1](prompt)

const quoted = (text: string) => [...text.matchAll(/"([^"]+)"/g)].map(([, words]) => words!)

/** What a customer wants; a yes says what it answers, and nothing where it only confirms an appointment. */
function customersWords(prompt: string): string {
  const [words = prompt] = quoted(prompt)
  const [, before] = /a loja escreveu: "([^"]*)"/.exec(prompt) ?? []
  const isYes = /^(sim|quero|pode)\P{L}*(sim|ser|por favor)?\P{L}*$/iu.test(words)
  return (isYes && !/para confirmar/i.test(before ?? '') && before) || words
}

/** Chooses among numbered options: the number and how sure it is. */
function nameOption(prompt: string): string {
  const options = [...prompt.matchAll(/^(\d+): (.+)$/gm)].map(([, number, text]) => ({ number, text: text! }))
  const texts = options.map(({ text }) => text)
  const option = options[closest(customersWords(prompt), texts)]
  return option ? `${option.number},1` : '-1,0'
}

const bookingWishes: [RegExp, string][] = [
  [/cancel|desmarc/i, '3'],
  [/reagend|remarc|mudar/i, '4'],
  [/consultar|meus? (agendamento|horário|hrs?\b)/i, '2'],
  [
    /agend|marca(r|ndo)?\b|reserv|encaix|(te[mr]|garantir o seu) (um |uma |algum |alguma )?(horário|hora|hrs?|vaga)\b/i,
    '1',
  ],
  [/\b(sair|nada|deixa)\b/i, '5'],
]

function nameBookingWish(prompt: string): string {
  return bookingWishes.find(([fits]) => fits.test(customersWords(prompt)))?.[1] ?? '0'
}

const DIRECTIONS = /você é|assistente|respond|resposta|saudaç|idioma|linguagem|língua|mensagem/i
const ORDER = /^(informe|diga|avise|explique|mostre|pergunte|peça)( ao cliente)?( que| se| para)?:? */i

/** Leaves of a prompt what the customer is to be told, without the directions how to say it. */
function withoutDirections(prompt: string): string {
  const facts = sentencesOf(prompt).filter(sentence => !DIRECTIONS.test(sentence))
  return facts
    .map(fact => fact.replace(ORDER, ''))
    .join('\n')
    .trim()
}
