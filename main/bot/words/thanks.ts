const thanks = [
  'muit[oa]s?|mto|mt',
  'obrigad(o|a|ão|inh[oa])s?|brigad(o|a|ão|inh[oa])|obg|grat[oa]|agradeço|valeu|vlw',
  '((much[ao]s|much[ií]simas|mil) )?gracias|thanks|thank you|thx|ty|cheers',
  '(de|por) nada|igualmente',
  'ok|okay|certo|beleza|blz|combinado|perfeito|t[áa] bom|está bem',
  'até (mais( tarde)?|logo|breve|amanhã)|tchau|beijos?|bjs?|abraços?|((pra|para) )?(você|vc)s? também',
  'great|perfect|awesome|lovely|brilliant|amazing|wonderful|sounds (good|great)|all right|alright|much appreciated|will do',
  '(good)?bye|see y(ou|a)( (soon|later|then|there|tomorrow|(on )?\\p{L}+day))?|take care|you.?re welcome|you too|no (worries|problem)',
  'perfecto|excelente|genial|listo|vale|sale|va|[óo]rale|de acuerdo|muy amable|adi[óo]s|chau|hasta (luego|pronto|mañana)|(ah[ií] )?nos vemos',
]
/** What people say with their thanks, and without them to greet or to tell something. */
const besideThanks = [
  'k+|(rs)+|(ha|he)+h?|[ao]h',
  'entendi|ótimo|maravilha|show( de bola)?|tranquilo|fech(ado|ou)|tudo|bem|sem problemas?',
  'flor|amor|querid[oa]|lind[oa]|amig[oa]|moç[oa]|irmão|doutora?|dra?|meu|minha|gente|pessoal|viu|t[áa]|mesmo|e',
  'pela (sua )?(ajuda|atenção|informação|resposta)|pelas informações|pelo (atendimento|retorno|carinho)|por tudo',
  'bom dia|boa (tarde|noite|semana)|bom (fim de semana|final de semana)|até (lá|segunda|terça|quarta|quinta|sexta|sábado)',
  '(so|very) much|a lot|again|mate|love|dear|guys|x+|for (everything|today|letting me know|(your|the) (help|time|information|reply))|then|and|have a (nice|good|great) (day|evening|weekend|one)',
  'good (morning|afternoon|evening|night)',
  'por (todo|tu (ayuda|atención|tiempo)|la (ayuda|info(rmación)?|atención))|(muy|está) bien|bueno|y|a (ti|usted(es)?)|buenas (tardes|noches)',
  'hermosa|bonita|guapa|señor(a|ita)?|(que (tengas?|pases?) )?(un )?(buen(os)?|bonito|lindo|excelente) (días?|fin de semana)|(que )?dios (te|l[ae]) bendiga|bendiciones',
]

const without = (words: string[]) => {
  const said = new RegExp(`(?<!\\p{L})(${words.join('|')})(?!\\p{L})`, 'giu')
  return (text: string) => text.replace(said, '')
}
const withoutThanks = without(thanks)
const withoutCompany = without(besideThanks)

const saysMore = (text: string): boolean => /[\p{L}\p{N}?]/u.test(text)

/** Whether somebody only says thanks or goodbye, in words or with an emoji. A file without words says more. */
export function isOnlyThanks(text: string): boolean {
  if (!text.trim()) return false
  // "Obrigadaaa"
  const words = text.replace(/(\p{L})\1{2,}/gu, '$1')
  const rest = withoutThanks(words)
  return !saysMore(rest) || (rest !== words && !saysMore(withoutCompany(rest)))
}

const arrival =
  /(?<!\p{L})((já|ja|ya|it|it has) )?(chegou|recebi|arrived|got it|lleg[óo]|recib[íi])( (aqui|agora|já|tudo|certo|certinho|direitinho|bem|now|bien))*(?!\p{L})/iu

/** Whether somebody says no more than that he has what he waited for: "chegou, obrigada!", but not "chegou fria". */
export function hasGotIt(text: string): boolean {
  const rest = text.replace(arrival, 'ok')
  return rest !== text && isOnlyThanks(rest)
}
