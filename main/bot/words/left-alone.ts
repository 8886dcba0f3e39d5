import { plainWords } from './plain-words.ts'

const messages =
  '((ess[ae]s?|suas?|tantas?|nenhuma?) )?(mensage(m|ns)|msgs?|propagandas?|promoc(ao|oes)|ofertas?|anuncios?|alertas?|avisos?|spam|(coisas|nada|isso)(?= (mais|nao|de|aqui)|$))'
/** What nobody has ordered. */
const mere = '(mensage(m|ns)|msgs?|propagandas?|anuncios?|spam)'
const mensajes =
  '((mas|l[ao]s|sus?|est[ao]s?|tant[ao]s?) )*(mensajes?|msjs?|publicidad|promo(cione)?s|ofertas?|anuncios?|avisos?|spam)'
/** In a command: "me mandan" and "me mandaron" only tell. */
const writing = '((mand|envi|molest)(es?|en)|escrib(as?|an))'
const texts =
  '((the|these|those|this|your|any|all|more) )*(messages|texts|ads|adverts|offers|promos|promotions|marketing|spam)'

const take = '((re)?tir|remov|exclu|apag|delet)\\w+'

const askingYou =
  '((can|could|would|will) you |(voces? |ustedes |me )?(pode(m|ria|riam)?|tem como|puede[ns]?|podrian?) )'
const askingHow = '(how (do|can|could) i |como (eu )?(faco|posso|hago|puedo) )'

/** "I had to stop texting", "I can't stop writing" tell of a sore thumb. */
const stop = '(?<!(^| )(cant|couldnt|cannot|ha(d|ve|s)( to)?) )stop'

/** How people ask for it who do not know the owner's word for it: campaigns do not name it. */
const requests = [
  `nao (quero|desejo|tenho interesse em) (mais )?receber (mais )?${messages}`,
  `nao quero (mais ((ess[ae]s?|suas?) )?${mere}|(ess[ae]s? )?${mere}$)`,
  `(?<!nao (quero|vou) )(parar|deixar) de receber (mais )?${messages}`,
  `nao (me )?(mand|envi)(a|e|ar|em) (mais|nunca mais)( ${messages}|( (pra|para) mim)?( nao)?$)|nao me (mand|envi)(a|e|em) ${mere}$`,
  `cancelar? (o (recebimento|envio) de )?(ess[ae]s? )?${mere}$`,
  `nao (precisa )?fi(ca|car|que|quem) (me )?(mandando|enviando) ${messages}`,
  `nao precisam? mais (me )?(mandar|enviar) (${mere}|ofertas?)`,
  `(para|parar|parem?) (de|com) (me (mandar|enviar)|(mandar|enviar)( ${messages}|$)|(me )?(encher|incomodar|perturbar)|ess[ae]s? ${messages})`,
  `chega de ${messages}`,
  'me deix(a|e|em) em paz',
  `^(parar|parem?|(quero )?(me )?descadastr\\w+|me ${take}( dai| disso)?|(quero )?sair da lista de transmissao)$`,
  '^(((isso e|this is|es) )?spam|(i want to )?opt out|baja|no molest(ar|en))$',
  '^(ja |te |numero )*bloque(ei|ad[oa]|ando)$',
  'vou (te )?bloquear( voces| (ess?e )?numero|$)',
  `me ${take} d(a|ess[ae]|est[ae]) (sua )?lista|sair d(a|ess[ae]|est[ae]) lista$|${take} el[ae] d(a|ess[ae]) lista$`,
  `${take} (o )?meu (numero|contato|telefone)( dai| daqui| d(a|ess[ae]) lista)?$`,
  `${take} ((o|ess?e) )?(numero|contato|telefone)( del[ea]| d[ao] minha \\w+)? (dai|daqui|d(a|ess[ae]) lista)$`,
  `${stop} (texting|messaging|contacting|writing|sending|bothering|spamming)( to)? me|^${askingYou}?stop (texting|messaging|contacting|writing)`,
  `${stop} ((getting|receiving|sending) )?${texts}|(?<!(get|got|getting|received?) )no more ${texts}|unsubscribe|(dont|do not) send (me )?(${texts}|any ?more$)`,
  `(dont|do not|no longer) want (to (get|receive) )?${texts}`,
  '(remove|take) me (from|off)( (the|this|that|your)( mailing)? list)?$|remove me$|(remove|delete) my (number|details)',
  '(dont|do not) (text|message|contact|write)( to)? me( again| any ?more| ever again)?$|leave me alone',
  `ya no (me )?${writing}( nada)?( ${mensajes}| mas$|$)|no (me )?${writing}( nada)?( ${mensajes}| mas$)`,
  'no (me )?vuelv(a|as|an) a (mandar|enviar|escribir|molestar)(me)?$',
  `no (quiero|deseo|me interesa) (seguir )?recib(ir|iendo) (${mensajes}|nada(?= de|$))|(ya no quiero|no quiero (mas|sus?)) ${mensajes}`,
  `(dejar?|dejen?|paren?) de (estar )?(molest\\w+|(mand|envi|escrib)\\w+(me| ${mensajes}|$))|basta de ${mensajes}|(dej(a|e|en)me|me dej(a|es?|en)) en paz`,
  '(quit|borr|elimin|sac|saqu)\\w*( de (la|su|tu|esta|esa) lista(?! de espera)|(?<=me)$)|d(a|e|an|en|ar)(me)? de baja( de .*)?$',
  '(quit|borr|elimin)\\w* mi (numero|contacto|telefono)( de (la|su|esta|esa) lista)?$',
]

/** Who sends them, where they arrive, and what else may follow where all of them are meant. */
const general = [
  'voces?|vcs?|ustedes|you|all|lojas?|mim|aqui|whats\\w*|zap|transmissao|contac?tos|promo\\w+|ofertas?|propagandas?',
  '(ess?[ae]s?|est[ae]s?|this|the|these|your|m(eu|i|y)) ((mailing )?list|lista|num(ero|ber)|phone|celular|telefone|zap|whats\\w*|messages|texts|emails)',
].join('|')
/** Only some are meant: "me tira da lista de sexta", "para de enviar pro endereço antigo". */
const ofSome = `(d[aeo]s?|n[ao]s?|por|pr[ao]|para|to|on|in|about|for|from|en|del) (?!(${general})( |$))`
const asks = new RegExp(`(^| )(${requests.join('|')})(?! ${ofSome})( |$)`)

const swearing = / (carai|caralho|krl|porra|cacete|merda|pqp)(?= |$)/g

/** "Não me manda mensagem, me liga" */
const wantsCall = /(^| )(?<!(nao|dont|stop|no) )(me lig(a|ue|uem)|call me|llam(a|e|en)me)( |$)/

/** "Why do I get no more offers?" asks for the opposite, "could you take me off your list?" does not. */
const mayAsk = new RegExp(`^([^?]*|(${askingYou}|${askingHow}).*)$`)

/** Nobody says this at length. */
const MOST_LETTERS = 100

/** Whether somebody wants no more messages of the shop's own accord: "para de me mandar mensagem", "me tira dessa lista". */
export function wantsToBeLeftAlone(text: string): boolean {
  const parts = text
    .split(/(?<=\?)|[.,;!\n]/)
    .map(part => (part.length <= MOST_LETTERS ? plainWords(part).replace(swearing, '') : ''))
  const isAsked = parts.some(words => mayAsk.test(words) && asks.test(words.replaceAll('?', '').trim()))
  return isAsked && !parts.some(words => wantsCall.test(words))
}
