/** What people write around a grade; after any other word a number counts something else, such as cakes. */
const remarks = [
  'estrel|star|[oó]tim|excelent|perfeit|ador|gost|parab|obrigad|p[eé]ssim|demor|atend',
  '(muito|bom|boa|top|nota|amei|ruim|porque|pois|pel[ao]|mas)(?!\\p{L})',
].join('|')

const chosen = new RegExp(
  `^(?:(?:minha |dou )?nota(?: é)?:? *)?([1-9])(?:[.,]\\d|/5)?(?! *[.,/-]? *\\d| *[%?$]| *(?!${remarks})\\p{L})`,
  'iu',
)

/** The number that somebody has chosen: "2", "*2*" or "nota 2, porque demorou", but not "2 bolos, por favor". */
export const choiceIn = (text: string): number => Number(chosen.exec(text.replace(/[*_"]/g, '').trim())?.[1] ?? 0)

const STARS = /^(?:[⭐🌟★]\uFE0F?\s*)+/u

/** One to five stars, as a number or as pictures; nothing where a text is no grade. */
export function gradeIn(text: string): number | undefined {
  const stars = STARS.exec(text.trim())?.[0].match(/[⭐🌟★]/gu)?.length
  const grade = stars ?? choiceIn(text)
  return grade >= 1 && grade <= 5 ? grade : undefined
}
