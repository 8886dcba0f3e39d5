const bare = (text: string): string => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()

const LINK = /(?:https?:\/\/|www\.)[^\s<>"“”]+/g
/** "10", "1.250,00", "25/12", "14:30". Prices may come with or without their cents, and hours without their minutes. */
const NUMBER = /\d+(?:[.,:/h]\d+)*%?/g
const days = [
  'hoje|amanha|ontem|segunda|terca|quarta|quinta|sexta|sabado|domingo',
  'janeiro|fevereiro|marco|abril|maio|junho|julho|agosto|setembro|outubro|novembro|dezembro',
  // "May" is mostly no month.
  'today|tonight|tomorrow|(mon|tues|wednes|thurs|fri|satur|sun)day',
  'january|february|march|april|june|july|august|september|october|november|december',
  'hoy|manana|lunes|martes|miercoles|jueves|viernes',
  'enero|febrero|marzo|mayo|junio|julio|septiembre|octubre|noviembre|diciembre',
]
const DAY = new RegExp(`\\b(${days.join('|')})\\b`, 'g')
/** What a model leaves for somebody to fill in. */
const BLANK =
  /\[[^[\]\n]{1,60}\]|\{[^{}\n]{1,60}\}|<[^<>\n]{1,60}>|\((?:seu |o |your |tu )?(?:nome|name|nombre)\b[^()\n]{0,60}\)|_{3,}|\bx{3,}\b/g

/** What a text promises: its links, amounts and dates; and what stands there to be filled in. */
function factsIn(text: string): string {
  const links = (text.match(LINK) ?? []).map(link => link.replace(/(?<![.,;:!?)*_~])[.,;:!?)*_~]+$/, ''))
  const words = bare(text.replace(LINK, ' '))
  const numbers = (words.match(NUMBER) ?? []).map(number => number.replace(/(,|:)0+$/, ''))
  const facts = [...links, ...numbers, ...(words.match(DAY) ?? []), ...(words.match(BLANK) ?? [])]
  return [...new Set(facts)].sort().join('\n')
}

/** Whether a text that a model has varied promises no more, no less and nothing else than the owner's. */
export const keepsFacts = (base: string, varied: string): boolean => factsIn(base) === factsIn(varied)
