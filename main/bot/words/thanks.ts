import { bare, plainWords } from './plain-words.ts'
import { holdsYes } from './yes-and-no.ts'

const thanks = [
  'muit[oa]s?|mto|mt',
  'obrigad([oa]|ao|inh[oa])s?|brigad([oa]|ao|inh[oa])|obg|grat[oa]|agradeco|valeu|vlw',
  '((much[ao]s|muchisimas|mil) )?gracias|thanks|thank you|thx|ty|cheers',
  '(de|por) nada|igualmente',
  'ok|okay|certo|beleza|blz|combinado|perfeito|ta bom|esta bem',
  'ate (mais( tarde)?|logo|breve|amanha)|tchau|beijos?|bjs?|abracos?|((pra|para) )?(voce|vc)s? tambem',
  'great|perfect|awesome|lovely|brilliant|amazing|wonderful|sounds (good|great)|all right|alright|much appreciated|will do',
  '(good)?bye|see y(ou|a)( (soon|later|then|there|tomorrow|(on )?\\w+day))?|take care|youre welcome|you too|no (worries|problem)',
  'perfecto|excelente|genial|listo|vale|sale|va|orale|de acuerdo|muy amable|adios|chau|hasta (luego|pronto|manana)|(ahi )?nos vemos',
]
/** What people say with their thanks, and without them to greet or to tell something. */
const besideThanks = [
  'k+|(rs)+|(ha|he)+h?|[ao]h',
  'entendi|otimo|maravilha|show( de bola)?|tranquilo|fech(ado|ou)|tudo|bem|sem problemas?',
  'flor|amor|querid[oa]|lind[oa]|amig[oa]|moc[oa]|irmao|doutora?|dra?|meu|minha|gente|pessoal|viu|ta|mesmo|e',
  'pela (sua )?(ajuda|atencao|informacao|resposta)|pelas informacoes|pelo (atendimento|retorno|carinho)|por tudo',
  'bom dia|boa (tarde|noite|semana)|bom (fim de semana|final de semana)|ate (la|segunda|terca|quarta|quinta|sexta|sabado)',
  '(so|very) much|a lot|again|mate|love|dear|guys|x+|for (everything|today|letting me know|(your|the) (help|time|information|reply))|then|and|have a (nice|good|great) (day|evening|weekend|one)',
  'good (morning|afternoon|evening|night)',
  'por (todo|tu (ayuda|atencion|tiempo)|la (ayuda|info(rmacion)?|atencion))|(muy|esta) bien|bueno|y|a (ti|usted(es)?)|buenas (tardes|noches)',
  'hermosa|bonita|guapa|senor(a|ita)?|(que (tengas?|pases?) )?(un )?(buen(os)?|bonito|lindo|excelente) (dias?|fin de semana)|(que )?dios (te|l[ae]) bendiga|bendiciones',
]

const without = (words: string[]) => {
  const said = new RegExp(`(^| )(${words.join('|')})(?= |$)`, 'g')
  return (text: string) => text.replace(said, ' ').trim()
}
const withoutThanks = without(thanks)
const withoutCompany = without(besideThanks)

/** Most messages ask something or name a number, and need no closer look. */
const saysMore = /[?\d]/

/** Whether somebody only says thanks or goodbye, in words or with an emoji. A file without words says more. */
export function isOnlyThanks(text: string): boolean {
  if (saysMore.test(text)) return false
  const words = bare(text)
  const rest = withoutThanks(words)
  return text.trim() !== '' && (rest === '' || (rest !== words && withoutCompany(rest) === ''))
}

/** Whether what else is a thanks may also agree to something: "perfeito", but not "perfeito, obrigada". */
export const mayAgree = (text: string): boolean =>
  isOnlyThanks(text) && holdsYes(text) && bare(text) === plainWords(text)

/** "Got it" alone has understood: who answers that to a promise still waits for it. */
const arrival =
  /(^| )((ja|ya|it|it has) )?(chegou|recebi|arrived|(i )?just got it|got it now|llego|recibi)( (aqui|agora|ja|tudo|certo|certinho|direitinho|bem|now|bien))*(?= |$)/

/** Whether somebody says no more than that he has what he waited for: "chegou, obrigada!", but not "chegou fria". */
export function hasGotIt(text: string): boolean {
  if (saysMore.test(text)) return false
  const words = bare(text)
  const rest = words.replace(arrival, ' ok')
  return rest !== words && isOnlyThanks(rest)
}
