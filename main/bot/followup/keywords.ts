import { awaited, leavesDialogue } from '../dialogue/index.ts'
import { contentOf, type Taken, type Turn } from '../turn.ts'
import { isWord, saysNothing, wantsToBeLeftAlone, yesOrNoIn } from '../words/index.ts'
import { followUps, stage, withFile } from './records.ts'

/** The two ways out of the funnel, with the settings that hold the words for them. */
const keywords = {
  optout: 'PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP',
  comprou: 'PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP',
} as const

export type Exit = keyof typeof keywords

/** The way out that a customer asks for. Where both words are alike, the one says that he wants no more messages. */
export function exitIn(turn: Turn): Exit | undefined {
  const { heard, settings } = turn
  const isSaid = (exit: Exit) => heard.some(({ words }) => says(words, settings[keywords[exit]]))
  // In a dialogue, "sair, depois eu vejo" leaves that one.
  const isNamed = () => !awaited(turn) && heard.some(({ words }) => hasPart(words, settings[keywords.optout]))
  const wantsOut = () => isSaid('optout') || asksInOwnWords(turn) || isNamed()
  // Written again, the word is meant for the reminders.
  if (settings.OPT_OUT_FOLLOWUP === 'habilitada' && wantsOut() && !leavesDialogue(turn)) return 'optout'
  const hasBought = settings.FOLLOW_UP === 'habilitada' && isSaid('comprou') && isReminded(turn) && !awaited(turn)
  return hasBought ? 'comprou' : undefined
}

/** Leaves what the customer has written besides to the next stages. */
export function leavesRest(turn: Turn, exit: Exit): Taken {
  const word = turn.settings[keywords[exit]]
  const others = turn.heard.filter(({ words }) => !words || !(says(words, word) || saysNothing(words)))
  if (others.length === 0) return true
  const unheard = others.filter(({ words }) => !hasPart(words, word) && !wantsToBeLeftAlone(words))
  if (unheard.length === 0) return 'não receber mais mensagens da loja'
  Object.assign(turn, contentOf(unheard))
  return false
}

/** Many do not know the owner's word, or that there is one: a model would promise them what nobody does. */
export const asksInOwnWords = ({ heard }: Turn): boolean => heard.some(({ words }) => wantsToBeLeftAlone(words))

const withoutAlready = (text: string): string =>
  text.replace(/(?<!\p{L})(eu|já|ja|yo|ya|i|have|already)(?!\p{L})/giu, '')

/** Who is to answer with "COMPREI" writes "já comprei", and the other way round. */
const says = (words: string, word: string): boolean =>
  isWord(words, word) || isWord(withoutAlready(words), withoutAlready(word))

/** "Sair, nem sei quem são vocês." A "não" or a "2" begins any other answer as well. */
const hasPart = (words: string, word: string): boolean =>
  /\p{L}{4}/u.test(word) && !yesOrNoIn(word) && words.split(/[.,;!\n]+/).some(part => isWord(part, word))

/** The last step may be answered as well as those before it. */
function isReminded({ instanceId, chatId }: Turn): boolean {
  const record = withFile(chatId, () => followUps.read(instanceId).find(({ numero }) => numero === chatId))
  return record?.etapa === stage.inFunnel || record?.etapa === stage.finished
}
