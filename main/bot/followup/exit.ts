import { numberOf } from '../../../shared/phone-numbers.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { adicionarNumeroNaBlacklist } from '../../settings/index.ts'
import { ChatMap } from '../chat/index.ts'
import { awaited } from '../dialogue/index.ts'
import { enviarWebhookFollowUp } from '../flows/index.ts'
import { asCalled, tellStaff } from '../notices/index.ts'
import type { Stage, Taken, Turn } from '../turn.ts'
import { getCurrentFormattedDate } from '../util/index.ts'
import { asksInOwnWords, type Exit, exitIn, leavesRest } from './keywords.ts'
import { atStage, changeRecord, stage, withFile } from './records.ts'
import { textsOf } from './texts.ts'

/** What comes of each way out of the funnel. */
const exits = {
  optout: {
    etapa: stage.optedOut,
    says: 'optedOut',
    notice: 'EVENTO_OPT_OUT',
    news: 'hasOptedOut',
    log: 'optou por OPT-OUT',
  },
  comprou: {
    etapa: stage.bought,
    says: 'bought',
    notice: 'EVENTO_COMPROU',
    news: 'hasBought',
    log: 'marcou como COMPROU',
  },
} as const satisfies Record<Exit, object>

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
  if (awaited(turn) && asksInOwnWords(turn)) return false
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
