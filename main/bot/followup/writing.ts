import type { FollowUpTroubles } from '../../../shared/followups.ts'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { LatestMap } from '../../latest-map.ts'
import { settings } from '../../state.ts'
import { Declined, generateCustomResponseFollowUp, ServiceError } from '../llm/index.ts'
import { forWhatsApp } from '../util/index.ts'
import { textsOf } from './texts.ts'

/** What has kept each account's follow-ups from being written. */
const troubles = new LatestMap<string, FollowUpTroubles>()

export const writingTroubles = (instanceId: string): FollowUpTroubles =>
  troubles.get(instanceId) ?? { declined: [], trouble: null }

/** Whether the model does not want to write a step. It is not asked again until the owner has changed the text. */
export const isDeclined = (instanceId: string, { prompt }: FollowUpStep): boolean =>
  isWrittenByModel(instanceId) && writingTroubles(instanceId).declined.includes(prompt)

const isWrittenByModel = (instanceId: string): boolean => settings.get(instanceId)!.MODEL_FOLLOWUP === 'com-ia'

/** A step as a customer reads it; nothing when no model can write it now. */
export async function textOf({ prompt }: FollowUpStep, instanceId: string): Promise<string | undefined> {
  if (!isWrittenByModel(instanceId)) return fixedText(prompt, instanceId)
  if (!podeRequisitarIA()) return undefined
  const { IA_FOLLOW_UP: AI_SELECTED, TABEL_FOLLOW_UP } = settings.get(instanceId)!
  let failure: unknown
  const text = await generateCustomResponseFollowUp({
    prompt,
    instanceId,
    AI_SELECTED,
    learnsWhy: error => (failure = error),
  })
  const declined = writingTroubles(instanceId).declined.filter(text =>
    TABEL_FOLLOW_UP.some(step => step.prompt === text),
  )
  troubles.set(instanceId, {
    declined: failure instanceof Declined ? [...declined, prompt] : declined,
    trouble: failure instanceof ServiceError ? failure.trouble : null,
  })
  return text && forWhatsApp(text)
}

function fixedText(prompt: string, instanceId: string): string {
  const record = settings.get(instanceId)!
  const { howToOptOut, howToSayBought } = textsOf(instanceId)
  const [optOutWord, boughtWord] = [
    record.PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP.trim(),
    record.PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP.trim(),
  ]
  const optOut = record.OPT_OUT_FOLLOWUP === 'habilitada' ? howToOptOut(optOutWord) : ''
  const bought = record.COMPROU_FOLLOWUP === 'habilitada' ? howToSayBought(boughtWord) : ''
  return `${prompt}\n\n${optOut}\n${bought}`
}

const MAX_REQUISICOES_IA_POR_MINUTO = 10

/** The requests of the last minute, in milliseconds since 1970, oldest first. */
let requisicoesIARecentes: number[] = []

/** Whether a model may write one more text in this minute; it is counted then. */
function podeRequisitarIA(): boolean {
  const at = now()
  requisicoesIARecentes = requisicoesIARecentes.filter(time => time >= at - MINUTE_MS)
  if (requisicoesIARecentes.length >= MAX_REQUISICOES_IA_POR_MINUTO) {
    console.warn(`[FOLLOW-UP] Rate limit atingido: ${requisicoesIARecentes.length} requisições no último minuto`)
    return false
  }
  requisicoesIARecentes.push(at)
  return true
}
