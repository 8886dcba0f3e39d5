import { givesUpIn } from './giving-up.ts'
import { plainWords } from './plain-words.ts'
import { isOnlyThanks } from './thanks.ts'
import { yesOrNoIn } from './yes-and-no.ts'

const thanks = String.raw`(obrigad[oa]|obg|valeu|thanks|thank you|gracias)(?!\p{L})`
const today = 'hoje|agora|today|now|hoy|ahora'
/** A no with thanks stays one whatever the reason: "hoje não, obrigado, tô de dieta". */
const declining = new RegExp(
  String.raw`(^|[,.!;]\s*)((${today}) )?(n[ãa]o|no|not)( (${today}))?[\s,.!]*(muito )?${thanks}`,
  'iu',
)
/** So does a thanks for what is done: "minha mãe já buscou o óculos, obrigada". */
const done = new RegExp(String.raw`(?<!\p{L})(já|ja|already|ya)(?!\p{L}).*(?<!\p{L})${thanks}`, 'isu')
/** "Não, obrigado, quero só a coca" */
const wanting = /\?|(?<!\p{L})(quer[oi]|want|need|quier)/iu

/** "Já tenho", "já busquei ontem", "já sou aluna": nothing is left to be done. */
const has =
  /^\W*(eu )?já (tenho( uma?)?|sou \p{L}+|\p{L}+ei( \p{L}+)?)\W*$|^\W*ya (l[oa] )?(tengo( un[oa])?|soy \p{L}+|\p{L}+é)\W*$|^\W*(i )?already (have|got)( one)?\W*$/iu

/** "Não preciso no momento, obrigado", "hoje não", "desculpa, foi engano" */
const refusals = [
  '(agradeco )?(mas )?(no momento )?nao( (preciso|quero|vou querer|tenho interesse))?( no momento)?',
  '(hoje|ess?a semana|esta semana) nao( da| vai dar)?|nao vai dar( hoje)?|no por (ahora|el momento)',
  'sem interesse|(to|estou) de boa|im (good|fine)',
  '((foi|e) )?(engano|numero errado)|mandei errado|wrong number|numero equivocado|me equivoque( de numero)?',
]
const refuses = new RegExp(`^(${refusals.join('|')})$`)

/** Nobody declines at length. */
const MOST_LETTERS = 200

const declines = (text: string): boolean =>
  text.length <= MOST_LETTERS &&
  (has.test(text) ||
    refuses.test(plainWords(text)) ||
    (!wanting.test(text) && (declining.test(text) || done.test(text))))

/** Whether somebody only says thanks, refuses what he is offered or gives up: no conversation begins with that. */
export const wantsNothing = (text: string): boolean =>
  isOnlyThanks(text) || yesOrNoIn(text) === 'no' || givesUpIn(text) || declines(text)
