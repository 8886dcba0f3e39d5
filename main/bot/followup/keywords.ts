import { numberOf } from '../../../shared/phone-numbers.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { adicionarNumeroNaBlacklist } from '../../settings/index.ts'
import { ChatMap } from '../chat/index.ts'
import { awaited, leavesDialogue } from '../dialogue/index.ts'
import { enviarWebhookFollowUp } from '../flows/index.ts'
import { asCalled, tellStaff } from '../notices/index.ts'
import { contentOf, type Stage, type Taken, type Turn } from '../turn.ts'
import { getCurrentFormattedDate } from '../util/index.ts'
import { isWord, saysNothing, wantsToBeLeftAlone, yesOrNoIn } from '../words/index.ts'
import { atStage, changeRecord, followUps, stage, withFile } from './records.ts'
import { textsOf } from './texts.ts'

/** The two ways in which a customer leaves the funnel by a word of his own. */
const exits = {
  optout: {
    word: 'PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP',
    etapa: stage.optedOut,
    says: 'optedOut',
    notice: 'EVENTO_OPT_OUT',
    news: 'hasOptedOut',
    log: 'optou por OPT-OUT',
  },
  comprou: {
    word: 'PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP',
    etapa: stage.bought,
    says: 'bought',
    notice: 'EVENTO_COMPROU',
    news: 'hasBought',
    log: 'marcou como COMPROU',
  },
} as const

type Exit = keyof typeof exits

/**
 * Lets a customer end what the shop sends of its own accord, at any time, or say that he has bought what it reminds him
 * of. What he has written besides is answered.
 */
export const funnelExit: Stage = turn => {
  const exit = exitIn(turn)
  return exit !== undefined && letsGo(turn, exit)
}

async function letsGo(turn: Turn, exit: Exit): Promise<Taken> {
  const { instanceId, chatId } = turn
  const { etapa, log } = exits[exit]
  if (exit === 'optout') adicionarNumeroNaBlacklist(numberOf(chatId), instanceId)
  withFile(chatId, () => changeRecord(instanceId, chatId, atStage(etapa), { holds: true }))
  console.log(`[FOLLOW-UP] Cliente ${chatId} ${log}`)
  if (!isRepeated(turn, exit)) await tellEverybody(turn, exit)
  // The dialogue that he is in lets him go as well.
  if (exit === 'optout' && awaited(turn) && asksInOwnWords(turn)) return false
  return leavesRest(turn, exit)
}

const PATIENCE_MS = 10 * MINUTE_MS

/** How each chat has last left, and when, in milliseconds since 1970. */
const latest = new ChatMap<{ exit: Exit; at: number }>()

/** An automatic reply may ask for it after every message, after the answer to that too. */
function isRepeated(turn: Turn, exit: Exit): boolean {
  const before = latest.get(turn)
  latest.set(turn, { exit, at: now() })
  return before?.exit === exit && now() - before.at <= PATIENCE_MS
}

async function tellEverybody(turn: Turn, exit: Exit): Promise<void> {
  const { instanceId, settings } = turn
  const { notice, news } = exits[exit]
  if (settings[notice] === 'habilitada') tellStaff(instanceId, textsOf(instanceId)[news](asCalled(turn)))
  await answer(turn, exit)
  tellFlows(turn, exit)
}

/** Leaves what the customer has written besides to the next stages. */
function leavesRest(turn: Turn, exit: Exit): Taken {
  const { heard, settings } = turn
  const word = settings[exits[exit].word]
  const others = heard.filter(({ words }) => !words || !(says(words, word) || saysNothing(words)))
  if (others.length === 0) return true
  const isHeard = exit === 'optout' ? asksToLeave : hasPart
  const unheard = others.filter(({ words }) => !isHeard(words, word))
  if (unheard.length === 0) return 'não receber mais mensagens da loja'
  Object.assign(turn, contentOf(unheard))
  return false
}

const withoutAlready = (text: string): string =>
  text.replace(/(?<!\p{L})(eu|já|ja|yo|ya|i|have|already)(?!\p{L})/giu, '')

/** Who is to answer with "COMPREI" writes "já comprei", and the other way round. */
const says = (words: string, word: string): boolean =>
  isWord(words, word) || isWord(withoutAlready(words), withoutAlready(word))

/** "Sair, nem sei quem são vocês." A "não" or a "2" begins any other answer as well. */
const hasPart = (words: string, word: string): boolean =>
  /\p{L}{4}/u.test(word) && !yesOrNoIn(word) && words.split(/[.,;!\n]+/).some(part => isWord(part, word))

/** Many do not know the owner's word, or that there is one: a model would promise them what nobody does. */
const asksToLeave = (words: string, word: string): boolean => hasPart(words, word) || wantsToBeLeftAlone(words)

const asksInOwnWords = ({ heard }: Turn): boolean => heard.some(({ words }) => wantsToBeLeftAlone(words))

/** Where both words are alike, the one says that the customer wants no more messages. */
function exitIn(turn: Turn): Exit | undefined {
  const { heard, settings } = turn
  const isSaid = (exit: Exit) => heard.some(({ words }) => says(words, settings[exits[exit].word]))
  const { OPT_OUT_FOLLOWUP, FOLLOW_UP, PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP: wayOut } = settings
  // In a dialogue, "sair, depois eu vejo" leaves that one.
  const wantsOut = () =>
    isSaid('optout') || asksInOwnWords(turn) || (!awaited(turn) && heard.some(({ words }) => hasPart(words, wayOut)))
  // Written again, the word is meant for the reminders.
  if (OPT_OUT_FOLLOWUP === 'habilitada' && wantsOut() && !leavesDialogue(turn)) return 'optout'
  const hasBought = FOLLOW_UP === 'habilitada' && isSaid('comprou') && isReminded(turn) && !awaited(turn)
  return hasBought ? 'comprou' : undefined
}

/** The last step may be answered as well as those before it. */
function isReminded({ instanceId, chatId }: Turn): boolean {
  const record = withFile(chatId, () => followUps.read(instanceId).find(({ numero }) => numero === chatId))
  return record?.etapa === stage.inFunnel || record?.etapa === stage.finished
}

/** What he was asked elsewhere stays open. */
async function answer(turn: Turn, exit: Exit): Promise<void> {
  try {
    await turn.say(textsOf(turn.instanceId)[exits[exit].says], {
      evenIfTakenOver: true,
      inPassing: true,
      leavesAlone: true,
    })
  } catch (error) {
    console.error(`[FOLLOW-UP] ❌ A resposta a ${turn.chatId} não foi enviada:`, error)
  }
}

function tellFlows({ instanceId, chatId, chatName }: Turn, tipoEvento: Exit): void {
  const [ultimoFollowUpData, ultimoFollowUpHora] = getCurrentFormattedDate().split(' ') as [string, string]
  enviarWebhookFollowUp(instanceId, {
    tipoEvento,
    ultimoFollowUpData,
    ultimoFollowUpHora,
    followUpFunilOptOut: tipoEvento === 'optout',
    followUpFunilComprou: tipoEvento === 'comprou',
    chatId,
    chatName,
  })
}
