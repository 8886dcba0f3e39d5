import { join } from 'node:path'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { MessageRefused } from '../../../shared/whatsapp.ts'
import { byThisComputer } from '../../clock.ts'
import { getArquivosFollowUpDir } from '../../storage/index.ts'
import { isInTheMiddle, isOurTurn, lineOf, silentSince } from '../chat/index.ts'
import { isAskedInDialogue } from '../dialogue/index.ts'
import { chat } from '../sending/index.ts'
import { getCurrentFormattedDate } from '../util/index.ts'
import { isBroken } from './next-step.ts'
import { changeRecord, followUps, removeRecord } from './records.ts'
import { isWelcome } from './welcome.ts'
import { isDeclined, textOf } from './writing.ts'

/** Sends a customer the step that is due. False where nobody else can get a text for now either. */
export async function sendStep(instanceId: string, record: FollowUpRecord, step: FollowUpStep): Promise<boolean> {
  const { numero } = record
  try {
    if (isDeclined(instanceId, step) || !isStillSilent(instanceId, record)) return true
    if (!(await isWelcome(instanceId, record, step))) {
      console.log(`[FOLLOW-UP] Nada a lembrar a ${numero}: a conversa está resolvida`)
      removeRecord(instanceId, record)
      return true
    }
    const text = await textOf(step, instanceId)
    if (!text && isDeclined(instanceId, step)) return true
    if (!text) {
      console.error(`[FOLLOW-UP] ❌ API retornou resposta vazia para ${numero}. Parando processo de follow-up.`)
      return false
    }
    if (!isStillSilent(instanceId, record)) return true
    await send(instanceId, record, step, text)
    console.log(`[FOLLOW-UP] ✅ Follow-up enviado com sucesso para ${numero}`)
  } catch (error) {
    console.error(`[FOLLOW-UP] ❌ Erro ao processar follow-up para ${numero}:`, (error as Error).message)
    // Every attempt counts against the account.
    if (!(error instanceof MessageRefused)) return true
  }
  const data = getCurrentFormattedDate()
  const sent = { idMsgRecebida: String(step.id), data, dataUltimoFollowUp: data }
  changeRecord(instanceId, numero, sent, { soon: true })
  return true
}

/** Nobody has written or touched the record since the step was chosen, and the customer is in the middle of nothing. */
function isStillSilent(instanceId: string, record: FollowUpRecord): boolean {
  const customer = { instanceId, chatId: record.numero }
  const isSilent =
    !isBroken(record, byThisComputer(silentSince(customer))) && !isOurTurn(customer) && !isInTheMiddle(customer)
  return lineOf(instanceId).isUpToDate && isSilent && followUps.read(instanceId).includes(record)
}

async function send(instanceId: string, record: FollowUpRecord, step: FollowUpStep, text: string): Promise<void> {
  const to = chat(instanceId, record.numero)
  // Killed before the step was stored, the application sends it again, and the phone shows it once.
  const once = `${record.numero} ${step.id} ${record.data}`
  // A "5" is still the grade that he was asked for, and a "1" his choice from a menu, unless the step asks something itself.
  const manner = { evenIfTakenOver: true, once, inPassing: isAskedInDialogue(to) }
  const isSent = Boolean(step.midia) && (await to.sendFile(pathOf(instanceId, step), text, manner))
  if (!isSent) await to.say(text, manner)
}

/** Older versions stored the file's whole path. */
const pathOf = (instanceId: string, { midia }: FollowUpStep): string =>
  join(getArquivosFollowUpDir(instanceId), midia.split(/[/\\]/).at(-1)!)
