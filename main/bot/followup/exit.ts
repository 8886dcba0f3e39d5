import { numberOf } from '../../../shared/phone-numbers.ts'
import { adicionarNumeroNaBlacklist } from '../../settings/index.ts'
import { inBackground } from '../../timing.ts'
import { awaited } from '../chat/index.ts'
import { enviarWebhookFollowUp } from '../flows/index.ts'
import { asCalled, tellStaff } from '../notices/index.ts'
import { type Stage, saysWord, type Turn } from '../turn.ts'
import { getCurrentFormattedDate } from '../util/index.ts'
import { isWord } from '../words/index.ts'
import { newRecord } from './entry.ts'
import { atStage, keepRecord, recordOf, stage } from './records.ts'
import { textsOf } from './texts.ts'

/** The two words with which a customer ends the reminders. Where they are alike, the first counts. */
const exits = {
  optout: {
    word: 'PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP',
    isOn: 'OPT_OUT_FOLLOWUP',
    // A dialogue's own word ends only the dialogue.
    counts: (turn: Turn) => !awaited(turn) || !isWord(turn.settings.PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP, 'sair'),
    etapa: stage.optedOut,
    did: 'optou por OPT-OUT',
    says: 'optedOut',
    notice: 'EVENTO_OPT_OUT',
    news: 'hasOptedOut',
  },
  comprou: {
    word: 'PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP',
    isOn: 'FOLLOW_UP',
    counts: (turn: Turn) => !awaited(turn) && isReminded(turn),
    etapa: stage.bought,
    did: 'marcou como COMPROU',
    says: 'bought',
    notice: 'EVENTO_COMPROU',
    news: 'hasBought',
  },
} as const

type Exit = keyof typeof exits

/** The last step may be answered as well as those before it. */
function isReminded(turn: Turn): boolean {
  const etapa = recordOf(turn)?.etapa
  return etapa === stage.inFunnel || etapa === stage.finished
}

/** Lets a customer end the reminders by word. */
export const funnelExit: Stage = async turn => {
  const exit = exitIn(turn)
  if (!exit) return false
  letOut(turn, exit)
  await turn.say(textsOf(turn.instanceId)[exits[exit].says])
  return true
}

/** Lets him do so where nobody answers him. */
export const silentExit: Stage = turn => {
  const exit = exitIn(turn)
  if (exit) letOut(turn, exit)
  return exit !== undefined
}

const exitIn = (turn: Turn): Exit | undefined =>
  (['optout', 'comprou'] as const).find(exit => {
    const { isOn, word, counts } = exits[exit]
    return turn.settings[isOn] === 'habilitada' && saysWord(turn, turn.settings[word]) && counts(turn)
  })

function letOut(turn: Turn, exit: Exit): void {
  const { instanceId, chatId, settings } = turn
  const { etapa, did, notice, news } = exits[exit]
  if (exit === 'optout') adicionarNumeroNaBlacklist(numberOf(chatId), instanceId)
  inBackground(`[FOLLOW-UP] Registro de ${chatId}`, () => {
    const record = recordOf(turn) ?? newRecord(turn)
    keepRecord(instanceId, { ...record, ...atStage(etapa) })
  })
  console.log(`[FOLLOW-UP] Cliente ${chatId} ${did}`)
  if (settings[notice] === 'habilitada') {
    inBackground('[FOLLOW-UP] Aviso', () => tellStaff(instanceId, textsOf(instanceId)[news](asCalled(turn))))
  }
  inBackground('[FOLLOW-UP] Evento', () => tellFlows(turn, exit))
}

function tellFlows({ instanceId, chatId, chatName }: Turn, tipoEvento: Exit): unknown {
  const [ultimoFollowUpData, ultimoFollowUpHora] = getCurrentFormattedDate().split(' ') as [string, string]
  return enviarWebhookFollowUp(instanceId, {
    tipoEvento,
    ultimoFollowUpData,
    ultimoFollowUpHora,
    followUpFunilOptOut: tipoEvento === 'optout',
    followUpFunilComprou: tipoEvento === 'comprou',
    chatId,
    chatName,
  })
}
