const LINK = /(?:https?:\/\/|www\.)[^\s<>"“”]+/g
/** "10", "1.250,00", "25/12", "14:30". Prices may come with or without their cents, and hours without their minutes. */
const NUMBER = /\d+(?:[.,:/h]\d+)*%?/g

/** The links and the numbers of a text. */
function factsIn(text: string): string {
  const links = (text.match(LINK) ?? []).map(link => link.replace(/(?<![.,;:!?)*_~])[.,;:!?)*_~]+$/, ''))
  const numbers = (text.replace(LINK, ' ').match(NUMBER) ?? []).map(number => number.replace(/(,|:)0+$/, ''))
  return [...new Set([...links, ...numbers])].sort().join('\n')
}

/** Whether a text that a model has varied promises no more, no less and nothing else than the owner's. */
export const keepsFacts = (base: string, varied: string): boolean => factsIn(base) === factsIn(varied)
