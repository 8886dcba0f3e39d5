const emailWord = /\S[^\s@]*@\S+\.\S+/.source

/**
 * What is never cut: web and e-mail addresses, quotations, the marks of numbered items, words with a dot inside.
 * An e-mail address is looked for once in each word, or a long run of quotation marks would take minutes.
 */
const whole = [
  /https?:\/\/\S+/.source,
  /www\.\S+/.source,
  `(?<!\\S)${emailWord}`,
  /["'][^\s"']*["']/.source,
  `["'].*?["'](?:${emailWord})?`,
  /(?<!\w)\d+\.\s/.source,
  /(?<!\w)\w+\.\w+/.source,
].join('|')

/** A quotation mark that ends the sentence before it, since no other follows on its line. */
const closingQuote = /["'](?!.*?["'])/.source

const sentence = new RegExp(`(?:${whole}|[^.?!])+(?:[.?!]+(?:${closingQuote})?)*`, 'g')

/** Cuts an answer into its sentences; each keeps the space before it. */
export const splitMessages = (answer: string): string[] => answer.match(sentence) ?? []

/** Cuts an answer between sentences into messages of at most this length; a longer sentence stays whole. */
export function splitMessagesIntoLargerParts(answer: string, maxLength = 1000): string[] {
  const blocks = ['']
  for (const part of splitMessages(answer)) {
    const extended = blocks.at(-1) + part
    if (extended.length <= maxLength) blocks[blocks.length - 1] = extended
    else blocks.push(part)
  }
  return blocks.map(block => block.trim()).filter(Boolean)
}
