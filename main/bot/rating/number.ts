/** What people write around a grade; after any other word a number counts something else, such as cakes. */
const remarks = [
  'estrel|star|[oó]tim|excell?ent|perfe[ic]t|ador|(não )?gost|recom|parab|obrigad|gracias|thank|p[eé]ssim|demor|atend',
  '(muito|muy|very|bom|boa|buen[ao]?|good|great|top|nota|amei|ruim|mal[ao]?|bad|slow|tudo|todo|super|foi|achei)(?!\\p{L})',
  '(porque|because|pois|pel[ao]|mas|but|the|el|[oa]s?(?! *\\d))(?!\\p{L})',
].join('|')

const chosen = new RegExp(
  `^(?:(?:minha |dou )?nota(?: é)?:? *)?([1-9])(?:[.,]\\d|/5)?(?! *[.,/-]? *\\d| *[%?$]| *(?!${remarks})\\p{L})`,
  'iu',
)

/** The number that somebody has chosen: "2", "*2*" or "nota 2, porque demorou", but not "2 bolos, por favor". */
const choiceIn = (text: string): number => Number(chosen.exec(text.replace(/[*_"]/g, '').trim())?.[1] ?? 0)

/** The option that somebody has chosen by its number, perhaps with its words: "2 preço", but not "2 horas de espera". */
export function optionIn(text: string, options: string[]): string | undefined {
  const [, number, words = ''] = /^(\d)(.*)$/s.exec(text.trim()) ?? []
  const named = options[Number(number) - 1]
  const isNamed = named?.toLowerCase().includes(words.trim().toLowerCase())
  return isNamed ? named : options[choiceIn(text) - 1]
}

const STARS = /^(?:[⭐🌟★]\uFE0F?\s*)+/u

/** One to five stars, as a number or as pictures; nothing where a text is no grade. */
export function gradeIn(text: string): number | undefined {
  const stars = STARS.exec(text.trim())?.[0].match(/[⭐🌟★]/gu)?.length
  const grade = stars ?? choiceIn(text)
  return grade >= 1 && grade <= 5 ? grade : undefined
}
