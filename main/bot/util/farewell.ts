import { blockedBy } from '../../../shared/phone-numbers.ts'
import { settings } from '../../state.ts'

/** Whether a customer wants to hear nothing more of the shop's own accord, also where no record tells it any more. */
export const hasOptedOut = (instanceId: string, chatId: string): boolean =>
  blockedBy(settings.get(instanceId)?.BLACKLIST_DISPARO_INTELIGENTE)(chatId)

const thanks = [
  'muit[oa]s?',
  'obrigad[oa]s?|brigad[oa]|obg|valeu|vlw|gracias|thanks|thank you',
  '(de|por) nada|igualmente',
  'ok|okay|certo|beleza|blz|combinado|perfeito|t[áa] bom|está bem',
  'até (mais|logo|breve|amanhã)|tchau|bye',
]
const inThanks = new RegExp(`(?<!\\p{L})(${thanks.join('|')})(?!\\p{L})`, 'giu')

/** Whether somebody only says thanks or goodbye, in words or with a picture of them. */
export const isOnlyThanks = (text: string): boolean => !/[\p{L}\p{N}?]/u.test(text.replace(inThanks, ''))
