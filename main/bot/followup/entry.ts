import type { FollowUpRecord } from '../../../shared/followups.ts'
import { numberOf } from '../../../shared/phone-numbers.ts'
import { inBackground } from '../../timing.ts'
import type { Stage, Turn } from '../turn.ts'
import { getCurrentFormattedDate, getFormattedNumbers } from '../util/index.ts'
import { atStage, isWaitedFor, keepRecord, recordOf, stage } from './records.ts'

/** Counts a customer's silence from here on. A file out of reach costs nobody his answer. */
export const funnelEntry: Stage = turn => {
  if (turn.settings.FOLLOW_UP === 'habilitada' && isFollowed(turn)) {
    inBackground(`[FOLLOW-UP] Registro de ${turn.chatId}`, () => updateFollowUp(turn))
  }
  return false
}

/** Whether the owner's lists have customers followed. Where the VIP list is gone, nobody is followed. */
const isFollowed = ({ instanceId, settings }: Turn): boolean =>
  settings.LISTA_RESPONDER !== 'habilitada' || getFormattedNumbers(instanceId).allowedNumbersFormatted.size > 0

function updateFollowUp(turn: Turn): void {
  const { instanceId, chatId, chatName, settings } = turn
  const known = recordOf(turn)
  if (known) {
    const data = isWaitedFor(known) ? getCurrentFormattedDate() : known.data
    const nome = chatName ?? known.nome
    if (data !== known.data || nome !== known.nome) keepRecord(instanceId, { ...known, nome, data })
  } else {
    keepRecord(instanceId, newRecord(turn))
    const wait = `aguardando ${settings.TEMPO_INATIVIDADE_FOLLOW_UP} minutos de inatividade`
    console.log(`[FOLLOW-UP] 📝 Cliente ${chatName} (${numberOf(chatId)}) registrado - ${wait}`)
  }
}

export function newRecord({ instanceId, chatId, chatName, line }: Turn): FollowUpRecord {
  const { id = '', name, lid } = line.session?.user ?? {}
  return {
    nome: chatName,
    numero: chatId,
    ...atStage(stage.waiting),
    instanceId,
    idMsgRecebida: 0,
    data: getCurrentFormattedDate(),
    dataUltimoFollowUp: '',
    proximoFollowUp: '',
    user: { id, name: name || 'Desconhecido', lid: lid || 'Desconhecido' },
  }
}
