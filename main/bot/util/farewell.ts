import { blockedBy } from '../../../shared/phone-numbers.ts'
import { settings } from '../../state.ts'

/** Whether a customer wants to hear nothing more of the shop's own accord, also where no record tells it any more. */
export const hasOptedOut = (instanceId: string, chatId: string): boolean =>
  blockedBy(settings.get(instanceId)?.BLACKLIST_DISPARO_INTELIGENTE)(chatId)

const thanks = [
  'muit[oa]s?|mto|mt',
  'obrigad(o|a|ão|inh[oa])s?|brigad(o|a|ão|inh[oa])|obg|grat[oa]|agradeço|valeu|vlw|gracias|thanks|thank you',
  '(de|por) nada|igualmente',
  'ok|okay|certo|beleza|blz|combinado|perfeito|t[áa] bom|está bem',
  'até (mais|logo|breve|amanhã)|tchau|bye|beijos?|bjs?|abraços?',
]
/** What people say with their thanks, and without them to greet or to tell something. */
const besideThanks = [
  'flor|amor|querid[oa]|lind[oa]|amig[oa]|moç[oa]|gente|pessoal|viu|t[áa]|mesmo',
  'pela (sua )?(ajuda|atenção|informação|resposta)|pelo (atendimento|retorno)|por tudo',
  'bom dia|boa (tarde|noite|semana)|bom (fim de semana|final de semana)|até (lá|segunda|terça|quarta|quinta|sexta|sábado)',
]

const without = (words: string[]) => {
  const said = new RegExp(`(?<!\\p{L})(${words.join('|')})(?!\\p{L})`, 'giu')
  return (text: string) => text.replace(said, '')
}
const withoutThanks = without(thanks)
const withoutCompany = without(besideThanks)

const saysMore = (text: string): boolean => /[\p{L}\p{N}?]/u.test(text)

/** Whether somebody only says thanks or goodbye, in words or with a picture of them. */
export function isOnlyThanks(text: string): boolean {
  const rest = withoutThanks(text)
  return !saysMore(rest) || (rest !== text && !saysMore(withoutCompany(rest)))
}
