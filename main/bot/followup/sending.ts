import { join } from 'node:path'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { MessageRefused } from '../../../shared/whatsapp.ts'
import { getArquivosFollowUpDir } from '../../storage/index.ts'
import { isOurTurn } from '../chat/index.ts'
import { type Chat, chat } from '../sending/index.ts'
import { getCurrentFormattedDate } from '../util/index.ts'
import { keepRecord, recordOf } from './records.ts'
import { textOf } from './writing.ts'

/** Sends a customer the step that is due. False where no model can write now: nobody else would get a text either. */
export async function sendStep(instanceId: string, record: FollowUpRecord, step: FollowUpStep): Promise<boolean> {
  const to = chat(instanceId, record.numero)
  const text = await textOf(step, instanceId)
  if (!text) {
    console.error(`[FOLLOW-UP] ❌ Nenhum modelo escreve agora: o follow-up para ${record.numero} espera`)
    return false
  }
  // He may have written meanwhile, or the owner has changed his stage.
  if (recordOf(to) !== record || isOurTurn(to) || !(await send(to, record, step, text))) return true
  const data = getCurrentFormattedDate()
  const current = recordOf(to)
  if (current) keepRecord(instanceId, { ...current, idMsgRecebida: String(step.id), data, dataUltimoFollowUp: data })
  console.log(`[FOLLOW-UP] ✅ Follow-up enviado com sucesso para ${record.numero}`)
  return true
}

/** False where the step stays due. */
async function send(to: Chat, { data }: FollowUpRecord, step: FollowUpStep, text: string): Promise<boolean> {
  const manner = { evenIfTakenOver: true, unasked: `follow-up ${step.id} ${data}` }
  try {
    const isSent = Boolean(step.midia) && (await to.sendFile(pathOf(to.instanceId, step), text, manner))
    return isSent || (await to.say(text, manner))
  } catch (error) {
    console.error(`[FOLLOW-UP] ❌ Erro ao processar follow-up para ${to.chatId}:`, (error as Error).message)
    // Every attempt counts against the account.
    return error instanceof MessageRefused
  }
}

/** Older versions stored the file's whole path. */
const pathOf = (instanceId: string, { midia }: FollowUpStep): string =>
  join(getArquivosFollowUpDir(instanceId), midia.split(/[/\\]/).at(-1)!)
