import { byLanguage } from '../../util/index.ts'
import { english } from './english.ts'
import { portuguese } from './portuguese.ts'
import { spanish } from './spanish.ts'

export type { Texts } from './portuguese.ts'
export { staffTextsOf } from './staff.ts'

export const texts = { pt: portuguese, en: english, es: spanish }

export const textsOf = byLanguage(texts)
