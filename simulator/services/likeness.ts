/** A quotation is part of the sentence around it. */
export const sentencesOf = (text: string) =>
  (text.match(/("[^"]*"|[^\n.!?]|[.!?](?!\s))+[.!?]*/g) ?? []).map(sentence => sentence.trim())

/** The position of the text that shares the most words with the message; -1 when none shares any. */
export function closest(message: string, texts: string[]): number {
  const words = wordsIn(message)
  const shared = texts.map(text => wordsIn(text).filter(word => words.includes(word)).length)
  return shared.indexOf(Math.max(1, ...shared))
}

const emptyWords =
  'que qual quais como com por para uma dos das voce voces quer quero quanto tem isso favor gostaria nao sim'.split(' ')

/** The words that carry meaning, by their first letters, so that "preço" meets "preços". */
function wordsIn(text: string): string[] {
  const letters = text.toLowerCase().normalize('NFD').replace(/\p{M}/gu, '')
  const words = letters.match(/[a-z]{3,}/g) ?? []
  return words.filter(word => !emptyWords.includes(word)).map(word => word.slice(0, 5))
}
