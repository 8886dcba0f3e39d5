import { numberOf } from '../../../shared/phone-numbers.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { adicionarNumeroNaBlacklist } from '../../settings/index.ts'
import { settings } from '../../state.ts'
import { awaited } from '../dialogue/index.ts'
import { enviarWebhookFollowUp } from '../flows/index.ts'
import { customerNamed, tellStaff } from '../notices/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { farewellIn, getCurrentFormattedDate } from '../util/index.ts'
import { atStage, changeRecord, followUps, stage } from './records.ts'
import { updateFollowUp } from './registration.ts'
import { textsOf } from './texts.ts'

/** The two ways in which a customer leaves the funnel by a word of his own. */
const exits = {
  optout: {
    etapa: stage.optedOut,
    says: 'optedOut',
    notice: 'EVENTO_OPT_OUT',
    left: 'saiu do follow-up com OPT-OUT',
    log: 'optou por OPT-OUT',
  },
  comprou: {
    etapa: stage.bought,
    says: 'bought',
    notice: 'EVENTO_COMPROU',
    left: 'saiu do follow-up com o evento COMPROU',
    log: 'marcou como COMPROU',
  },
} as const

type Exit = (typeof exits)[keyof typeof exits]

/** Counts a customer's silence from here on, and lets him leave the funnel with one of its two keywords. */
export const followUpKeywords: Stage = async turn => {
  if (settings.get(turn.instanceId)!.FOLLOW_UP !== 'habilitada') return false
  withFile(turn, () => updateFollowUp(turn))
  return funnelExit(turn)
}

/** Lets a customer leave the funnel with one of its two keywords. */
export const funnelExit: Stage = async turn => {
  const { instanceId, chatId } = turn
  const instance = settings.get(instanceId)!
  const farewell = farewellIn(turn.text, instance)
  const exit = exitBy(farewell, instance)
  if (!exit || awaited(turn) || !isReminded(turn)) return false

  changeRecord(instanceId, chatId, atStage(exit.etapa))
  console.log(`[FOLLOW-UP] Cliente ${chatId} ${exit.log}`)
  if (farewell.isOptOut) adicionarNumeroNaBlacklist(numberOf(chatId), instanceId)
  await answer(turn, exit)
  if (instance[exit.notice] === 'habilitada') {
    tellStaff(instanceId, `${customerNamed(turn.chatName, chatId)} ${exit.left}.`)
  }
  tellFlows(turn, farewell.isOptOut)
  return true
}

/** A file out of reach costs nobody his answer. */
function withFile<T>({ chatId }: Turn, work: () => T): T | undefined {
  try {
    return work()
  } catch (error) {
    console.error(`[FOLLOW-UP] ❌ ${chatId} não foi registrado:`, error)
    return undefined
  }
}

/** The last step may be answered as well as those before it. */
function isReminded(turn: Turn): boolean {
  const record = withFile(turn, () => followUps.read(turn.instanceId).find(({ numero }) => numero === turn.chatId))
  return record?.etapa === stage.inFunnel || record?.etapa === stage.finished
}

function exitBy({ isOptOut, isBought }: ReturnType<typeof farewellIn>, settings: InstanceSettings): Exit | undefined {
  if (isOptOut && settings.OPT_OUT_FOLLOWUP === 'habilitada') return exits.optout
  return isBought ? exits.comprou : undefined
}

async function answer(turn: Turn, { says }: Exit): Promise<void> {
  try {
    await turn.say(textsOf(turn.instanceId)[says], { evenIfTakenOver: true })
  } catch (error) {
    console.error(`[FOLLOW-UP] ❌ A resposta a ${turn.chatId} não foi enviada:`, error)
  }
}

/** Where both keywords are alike, the one word says that the customer wants no more messages. */
function tellFlows({ instanceId, chatId, chatName }: Turn, isOptOut: boolean): void {
  const [ultimoFollowUpData, ultimoFollowUpHora] = getCurrentFormattedDate().split(' ') as [string, string]
  enviarWebhookFollowUp(instanceId, {
    tipoEvento: isOptOut ? 'optout' : 'comprou',
    ultimoFollowUpData,
    ultimoFollowUpHora,
    followUpFunilOptOut: isOptOut,
    followUpFunilComprou: !isOptOut,
    chatId,
    chatName,
  })
}
