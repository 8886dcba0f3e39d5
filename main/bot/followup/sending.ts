import { join } from 'node:path'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { MessageRefused } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { getArquivosFollowUpDir } from '../../storage/index.ts'
import { lineOf, silentSince } from '../chat/index.ts'
import { awaited } from '../dialogue/index.ts'
import { generateCustomResponseFollowUp } from '../llm/index.ts'
import { chat } from '../sending/index.ts'
import { forWhatsApp, getCurrentFormattedDate } from '../util/index.ts'
import { isBroken } from './next-step.ts'
import { changeRecord, followUps } from './records.ts'
import { textsOf } from './texts.ts'

/** Sends a customer the step that is due. After "stop" nobody else can get a text for now either. */
export async function sendStep(
  instanceId: string,
  record: FollowUpRecord,
  step: FollowUpStep,
): Promise<'sent' | 'skipped' | 'stop'> {
  const { numero } = record
  try {
    if (!isStillSilent(instanceId, record)) return 'skipped'
    const text = await textOf(step, instanceId, numero)
    if (text === undefined) return 'stop'
    if (!isStillSilent(instanceId, record)) return 'skipped'
    await send(instanceId, record, step, text)
    console.log(`[FOLLOW-UP] ✅ Follow-up enviado com sucesso para ${numero}`)
  } catch (error) {
    console.error(`[FOLLOW-UP] ❌ Erro ao processar follow-up para ${numero}:`, (error as Error).message)
    // Every attempt counts against the account.
    if (!(error instanceof MessageRefused)) return 'skipped'
  }
  const data = getCurrentFormattedDate()
  const sent = { idMsgRecebida: String(step.id), data, dataUltimoFollowUp: data }
  changeRecord(instanceId, numero, sent, { soon: true })
  return 'sent'
}

/** Nobody has written or touched the record since the step was chosen, and the customer is in no dialogue. */
function isStillSilent(instanceId: string, record: FollowUpRecord): boolean {
  const customer = { instanceId, chatId: record.numero }
  const isSilent = !isBroken(record, silentSince(customer)) && !awaited(customer)
  return lineOf(instanceId).isUpToDate && isSilent && followUps.read(instanceId).includes(record)
}

async function send(instanceId: string, record: FollowUpRecord, step: FollowUpStep, text: string): Promise<void> {
  const to = chat(instanceId, record.numero)
  // Killed before the step was stored, the application sends it again, and the phone shows it once.
  const manner = { evenIfTakenOver: true, once: `${record.numero} ${step.id} ${record.data}` }
  const isSent = Boolean(step.midia) && (await to.sendFile(pathOf(instanceId, step), text, manner))
  if (!isSent) await to.say(text, manner)
}

/** Older versions stored the file's whole path. */
const pathOf = (instanceId: string, { midia }: FollowUpStep): string =>
  join(getArquivosFollowUpDir(instanceId), midia.split(/[/\\]/).at(-1)!)

/** Nothing when no model can write it now. */
async function textOf({ prompt }: FollowUpStep, instanceId: string, numero: string): Promise<string | undefined> {
  const instance = settings.get(instanceId)!
  if (instance.MODEL_FOLLOWUP !== 'com-ia') return fixedText(prompt, instanceId)
  if (!podeRequisitarIA()) return undefined
  const text = await generateCustomResponseFollowUp({ prompt, instanceId, AI_SELECTED: instance.IA_FOLLOW_UP })
  if (text) return forWhatsApp(text)
  console.error(`[FOLLOW-UP] ❌ API retornou resposta vazia para ${numero}. Parando processo de follow-up.`)
  return undefined
}

function fixedText(prompt: string, instanceId: string): string {
  const instance = settings.get(instanceId)!
  const { howToOptOut, howToSayBought } = textsOf(instanceId)
  const optOut =
    instance.OPT_OUT_FOLLOWUP === 'habilitada' ? howToOptOut(instance.PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP) : ''
  const bought =
    instance.COMPROU_FOLLOWUP === 'habilitada' ? howToSayBought(instance.PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP) : ''
  return `${prompt}\n\n${optOut}\n${bought}`
}

const MAX_REQUISICOES_IA_POR_MINUTO = 10

/** The requests of the last minute, in milliseconds since 1970, oldest first. */
let requisicoesIARecentes: number[] = []

/** Whether a model may write one more text in this minute; it is counted then. */
export function podeRequisitarIA(): boolean {
  const now = Date.now()
  requisicoesIARecentes = requisicoesIARecentes.filter(time => time >= now - MINUTE_MS)
  if (requisicoesIARecentes.length >= MAX_REQUISICOES_IA_POR_MINUTO) {
    console.warn(`[FOLLOW-UP] Rate limit atingido: ${requisicoesIARecentes.length} requisições no último minuto`)
    return false
  }
  requisicoesIARecentes.push(now)
  return true
}
