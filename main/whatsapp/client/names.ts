const MOST_LETTERS = 40

/**
 * The name that somebody has given himself, as one short line without a link: staff reads it in messages that it
 * trusts.
 */
export function plainName(name: string): string {
  const words = name
    .slice(0, 10 * MOST_LETTERS)
    .split(/\s/)
    .filter(word => !word.includes('://'))
    .join(' ')
    // Phones make a link of "loja.com", and none of "loja. com".
    .replace(/\.(?=[\p{L}\p{N}])/gu, '. ')
    // Such signs turn the rest of the line around.
    .replace(/[\u202a-\u202e\u2066-\u2069]/g, '')
    .replace(/[\s\p{Cc}]+/gu, ' ')
  return [...words.trim()].slice(0, MOST_LETTERS).join('').trim()
}
