/** How much of a text may be missing from its reading, and how much may come on top. */
const MOST_MISSING = 0.15
const MOST_ADDED = 0.2

/** "1.250,00" is read as eight words. */
const WORDS_PER_DIGIT = 2

const digitsIn = (words: string[]) => words.join('').replace(/\D/g, '').length
const withoutFigures = (words: string[]) => words.filter(word => !/\d/.test(word))

/** Whether somebody who was heard to say this has read the text. Figures may stand in words, and words as figures. */
export function isReading(heard: string, text: string): boolean {
  const [said, written] = [wordsOf(heard), wordsOf(text)]
  const missing = without(written, said)
  const added = without(said, written)
  const lostFigures = missing.length - withoutFigures(missing).length - added.length
  const lostWords = withoutFigures(missing).length - WORDS_PER_DIGIT * digitsIn(added)
  const newWords = withoutFigures(added).length - WORDS_PER_DIGIT * digitsIn(missing)
  return (
    Math.max(lostFigures, 0) + Math.max(lostWords, 0) <= MOST_MISSING * written.length &&
    newWords <= MOST_ADDED * written.length
  )
}

/** The words without capitals, accents, signs and the name of the currency, which is spoken after the figure. */
const wordsOf = (text: string): string[] =>
  text
    .normalize('NFD')
    .replace(/\p{M}|R\$/gu, '')
    .toLowerCase()
    .match(/[\p{L}\p{N}]+/gu) ?? []

/** The words that remain when the others are taken away, each as often as it is there. */
function without(words: string[], others: string[]): string[] {
  const left = [...others]
  return words.filter(word => {
    const place = left.indexOf(word)
    if (place >= 0) left.splice(place, 1)
    return place < 0
  })
}
