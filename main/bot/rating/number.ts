import { entryIn, isOnlyThanks } from '../words/index.ts'

const withoutMarks = (text: string): string => text.replace(/[*_"]/g, '').trim()

/** "Quero dois" orders something: nobody wants a reason. */
const orders = /(?<!\p{L})(quer|quier|want|take|fico|vou)/iu

/** The option that somebody has chosen by its number, perhaps with its words: "2 preço", but not "2 horas de espera". */
export function optionIn(text: string, options: string[]): string | undefined {
  const entry = orders.test(text) ? undefined : entryIn(text)
  if (entry) return options[entry - 1]
  const [, number, words = ''] = /^(\d)(?!\d)\s*(.*)$/s.exec(withoutMarks(text)) ?? []
  const option = options[Number(number) - 1]
  const isMeant = !/^\p{L}/u.test(words) || option?.toLowerCase().includes(words.toLowerCase())
  return isMeant ? option : undefined
}

const LEAD_IN = [
  'minha|dou|nota|é|um',
  'mi|[lt]es? doy|calificaci[óo]n|es|un',
  'rating|i.d (?:give (?:it|you)(?: an?)?|say)',
].join('|')
const NUMBER = new RegExp(
  [
    `^(?:(?:${LEAD_IN}):? *)*([1-5])`,
    // "3:30", "3/4", "3ª feira", "5pm", "2h" and "2x por semana" are no grades.
    /(?!\d|:\d|\/(?!5)|[ªº]|a feira| ?(?:[ap]\.?m|h|x)(?!\p{L}))/u.source,
    /(?:[.,]\d+|\/5| de 5| out of 5)?(?:\s*(?:estrelas?|estrellas?|stars?)(?!\p{L}))?/u.source,
  ].join(''),
  'iu',
)
/** Who speaks, or writes as he speaks: "cinco estrelas", "nota cinco". */
const NUMERAL = /(?<!\p{L})\p{L}+(?= (?:estrelas?|estrellas?|stars?)(?!\p{L}))|(?<=^(?:minha )?nota )\p{L}+/iu
/** Nobody thinks of five stars then, and means no less. */
const FULL_MARKS = /^(?:dou )?nota (?:10+|dez|mil|m[áa]xima)(?![\p{L}\d])/iu
const STARS = /^(?:[⭐🌟★]\uFE0F?\s*)+/u

interface Grade {
  nota: number
  /** What was said with it, unless that is only a thanks. */
  remark: string
}

/** One to five stars, as a number, as pictures, or in a word of its own; nothing where a text does not begin with a grade. */
function gradeOf(text: string): Grade | undefined {
  const words = withoutMarks(text)
    .replace(FULL_MARKS, '5')
    .replace(NUMERAL, numeral => entryIn(numeral)?.toString() ?? numeral)
  const named = /^\p{L}+[.!]?$/u.test(words) && entryIn(words)
  if (named) return named <= 5 ? { nota: named, remark: '' } : undefined
  const [stars] = STARS.exec(words) ?? []
  const [number, digit] = NUMBER.exec(words) ?? []
  const nota = stars ? stars.match(/[⭐🌟★]/gu)!.length : Number(digit)
  const remark = words.slice((stars ?? number)?.length).replace(/^[\s.,;:!)-]+/, '')
  return nota <= 5 ? { nota, remark: isOnlyThanks(remark) ? '' : remark } : undefined
}

/** The grade in what somebody has written in one message or several, where it may also stand alone behind the others. */
export function gradeIn(text: string): Grade | undefined {
  const messages = text.split('\n')
  const alone = messages.find(message => gradeOf(message)?.remark === '')
  if (!alone) return gradeOf(text)
  const others = messages.filter(message => message !== alone).join('\n')
  return { nota: gradeOf(alone)!.nota, remark: isOnlyThanks(others) ? '' : others }
}

/** Whether the number may count what somebody wants: "2 pizzas", "3kg de picanha", "2-3 dias". */
export const mayCount = (text: string): boolean =>
  /^\d([.,-]\d+)? ?(?!estrel|star|de 5|out of)\p{L}/iu.test(withoutMarks(text))
