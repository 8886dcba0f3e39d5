import type { FollowUpStep, InstanceSettings } from '../../../shared/settings.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { Declined, generateCustomResponseFollowUp } from '../llm/index.ts'
import { textsOf } from './texts.ts'

/** A step as a customer reads it; nothing where a model is to write it and none can now. */
export async function textOf({ prompt }: FollowUpStep, instanceId: string): Promise<string | undefined> {
  const account = settings.get(instanceId)!
  const text = account.MODEL_FOLLOWUP === 'com-ia' ? await worded(prompt, instanceId, account) : prompt
  return text === undefined ? undefined : `${text}\n\n${waysOut(instanceId, account)}`
}

/** The owner's text in a model's words. */
async function worded(text: string, instanceId: string, account: InstanceSettings): Promise<string | undefined> {
  if (!podeRequisitarIA()) return undefined
  try {
    return await generateCustomResponseFollowUp({ text, instanceId, AI_SELECTED: account.IA_FOLLOW_UP })
  } catch (error) {
    console.error('[FOLLOW-UP] ❌ O modelo não escreveu a mensagem:', (error as Error).message)
    // The owner's own words stand in where the model does not want to write them.
    return error instanceof Declined ? text : undefined
  }
}

/** The lines that tell a customer how to end the follow-ups; none for an emptied word. */
function waysOut(instanceId: string, account: InstanceSettings): string {
  const { howToOptOut, howToSayBought } = textsOf(instanceId)
  const ways = [
    { isOn: account.OPT_OUT_FOLLOWUP, word: account.PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP, says: howToOptOut },
    { isOn: account.COMPROU_FOLLOWUP, word: account.PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP, says: howToSayBought },
  ]
  return ways
    .filter(({ isOn, word }) => isOn === 'habilitada' && word.trim())
    .map(({ word, says }) => says(word.trim()))
    .join('\n')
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
