import { LatestMap } from '../../latest-map.ts'

/** What people add without meaning anything by it. */
const courtesies = [
  'por ?(favor|gentileza|fa|fis)|p[fv]{1,2}|pfvr|please|desculp[ae]|disculp[ae]|perdon|sorry',
  'muit[oa]s? (obrigad[oa]|gracias)|obrigad[oa]s?|brigad[oa]|obg|valeu|vlw',
  '((muchas|muchisimas|mil) )?gracias|(many )?thanks( a lot| so much)?|thank (you|u)( (so|very) much)?|thx|cheers|pl[sz]',
]
const inCourtesy = new RegExp(`(?<!\\p{L})(${courtesies.join('|')})(?!\\p{L})`, 'gu')

/** Every stage of a turn looks at the same text, and at the same words of the owner. */
function remembering(find: (text: string) => string): (text: string) => string {
  const found = new LatestMap<string, string>(20)
  return text => {
    const known = found.get(text)
    if (known !== undefined) return known
    const result = find(text)
    found.set(text, result)
    return result
  }
}

/** A text in small letters without accents, signs and emojis. */
export const bare = remembering(text =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    // Many type "dont".
    .replace(/['’]/g, '')
    // "Simmm", "nãooo"
    .replace(/(\p{L})\1{2,}/gu, '$1')
    .replace(/[^\p{L}\p{N}?]+/gu, ' ')
    .trim(),
)

/**
 * A short message without what makes it look different: capitals, accents, signs, emojis, a thanks or a please. "*SAIR*,
 * por favor 🙏" is "sair". A question stays one.
 */
export const plainWords = remembering(text => {
  const words = bare(text)
  return words.replace(inCourtesy, ' ').replace(/ +/g, ' ').trim() || words
})

/**
 * Whether somebody says just the word that the owner has chosen for something, with whatever courtesy. What belongs to the
 * word counts: "não" is not "Não, obrigado".
 */
export function isWord(text: string, word: string): boolean {
  const wanted = bare(word)
  if (!wanted) return word.trim() !== '' && text.trim() === word.trim()
  return [bare(text), plainWords(text)].includes(wanted)
}

/** Whether a text is nothing but a thanks or a please. */
export const isCourtesy = (text: string): boolean => bare(text).replace(inCourtesy, '').trim() === ''
