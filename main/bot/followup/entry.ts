import type { FollowUpRecord } from '../../../shared/followups.ts'
import { normalizePhoneNumber, numberOf } from '../../../shared/phone-numbers.ts'
import type { Line } from '../chat/index.ts'
import { type Stage, type Turn, wasForPerson } from '../turn.ts'
import { getCurrentFormattedDate, getFormattedNumbers, hasOptedOut } from '../util/index.ts'
import { wantsNothing } from '../words/index.ts'
import { followUps, stage, withFile } from './records.ts'

/** Counts a customer's silence from here on. What he has said to a person an hour ago does not break it now. */
export const funnelEntry: Stage = turn => {
  if (turn.settings.FOLLOW_UP === 'habilitada' && !wasForPerson(turn)) withFile(turn.chatId, () => updateFollowUp(turn))
  return false
}

function updateFollowUp(turn: Turn): void {
  const { instanceId, chatId } = turn
  if (!isFollowed(turn)) return
  const records = followUps.read(instanceId)
  const place = records.findIndex(({ numero }) => numero === chatId)
  const known = records[place]
  if (known) {
    const current = refreshed(known, turn)
    if (current !== known) followUps.write(instanceId, records.with(place, current), { soon: true })
  } else if (!hasOptedOut(instanceId, chatId) && !wantsNothing(turn.text)) {
    followUps.write(instanceId, [...records, newRecord(turn)], { soon: true })
    const wait = `aguardando ${turn.settings.TEMPO_INATIVIDADE_FOLLOW_UP} minutos de inatividade`
    console.log(`[FOLLOW-UP] 📝 Cliente ${turn.chatName} (${numberOf(chatId)}) registrado - ${wait}`)
  }
}

/** Of those who are answered. Here a VIP list that does not exist lets nobody in. */
const isFollowed = ({ instanceId, chatId, settings }: Turn): boolean =>
  settings.LISTA_RESPONDER !== 'habilitada' ||
  getFormattedNumbers(instanceId).allowedNumbersFormatted.has(normalizePhoneNumber(chatId))

function refreshed(record: FollowUpRecord, { chatName, line }: Turn): FollowUpRecord {
  const isWaitedFor = record.etapa === stage.waiting || record.etapa === stage.inFunnel
  const data = isWaitedFor ? getCurrentFormattedDate() : record.data
  const nome = chatName ?? record.nome
  const account = accountOn(line)
  const user = account.id && account.id !== record.user?.id ? account : record.user
  const isSame = data === record.data && nome === record.nome && user === record.user
  return isSame ? record : { ...record, nome, data, user }
}

function accountOn({ session }: Line): FollowUpRecord['user'] {
  const { id = '', name, lid } = session?.user ?? {}
  return { id, name: name || 'Desconhecido', lid: lid || 'Desconhecido' }
}

function newRecord({ instanceId, chatId, chatName, line }: Turn): FollowUpRecord {
  return {
    nome: chatName,
    numero: chatId,
    etapa: stage.waiting,
    status: 'AGUARDANDO INATIVIDADE',
    instanceId,
    idMsgRecebida: 0,
    data: getCurrentFormattedDate(),
    dataUltimoFollowUp: '',
    proximoFollowUp: '',
    user: accountOn(line),
  }
}
