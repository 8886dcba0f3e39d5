import { NO_OPTION, noAnswers, questions } from '../../main/bot/llm/questions.ts'
import { closest } from './likeness.ts'
import { dayIn, hourIn } from './spoken.ts'

/** What the application itself can ask a model. */
export type Asked = keyof typeof questions

export const questionNames = Object.keys(questions) as Asked[]

/** What the instructions of a request ask; nothing where a customer is to be answered. */
export const askedIn = (instructions: string): Asked | undefined =>
  questionNames.find(name => instructions.includes(questions[name]))

const asItIs = (text: string) => text

/** What a model says to each question of the application about a text. A picture is described by what it shows. */
export const answers: Record<Exclude<Asked, 'picture'>, (text: string, instructions: string) => string> = {
  choice(words, instructions) {
    const number = entryMeant(words, instructions)
    return number ? `${number},1` : NO_OPTION
  },
  booking: (words, instructions) => entryMeant(words, instructions) ?? '0',
  answer: answerIn,
  rewording: asItIs,
  summary: asItIs,
  training: asItIs,
  caption: () => 'Aqui está o arquivo que você pediu. 😊',
}

/** The number of the entry that shares most words with the customer's. */
function entryMeant(words: string, list: string): string | undefined {
  const entries = [...list.matchAll(/^\W*(\d+)\W+(.+)$/gm)]
  const place = closest(
    words,
    entries.map(([, , text]) => text!),
  )
  return entries[place]?.[1]
}

/** The words by which a model knows the form of an answer. After `ownWords` whatever the customer says is one. */
const forms = { day: 'DD/MM/AAAA', hour: 'HH:mm', number: 'o número', yes: 'SIM', ownWords: 'SIM, se a mensagem diz' }

/** Asks for another time than the one that the customer has named before, and stands behind the question's own form. */
const otherTime = /^- TROCA e a data .*$/m

/** A question mark speaks of something else; everything else is an answer, in the form that stands behind the question. */
function answerIn(words: string, instructions: string): string {
  if (words.includes('?')) return noAnswers.elsewhere
  const asked = instructions.split('"""').at(-1)!
  const form = asked.replace(otherTime, '')
  const time = [dayIn(words), hourIn(words)].filter(Boolean).join(' ')
  if (time && form !== asked) return `TROCA ${time}`
  if (/tanto faz/i.test(words)) return /(\d+), se tanto faz/.exec(form)?.[1] ?? noAnswers.unclear
  if (form.includes(forms.yes)) return yesOrNoIn(words, form)
  const number = () => /^\W*(\d+)\W*$/.exec(words)?.[1] ?? entryMeant(words, instructions)
  const parts = [
    form.includes(forms.number) && number(),
    form.includes(forms.day) && dayIn(words),
    form.includes(forms.hour) && hourIn(words),
  ]
  if (parts.every(part => part === false)) return words
  return parts.filter(Boolean).join(' ') || noAnswers.unclear
}

/** Only the word itself is a yes. Where the customer's own words are asked for, everything but a no is one. */
function yesOrNoIn(words: string, form: string): string {
  if (/^não\b/i.test(words)) return 'NÃO'
  return form.includes(forms.ownWords) || /^sim\b/i.test(words) ? forms.yes : noAnswers.unclear
}
