import * as v from 'valibot'
import { defaultSettings } from './defaults.ts'
import type { NumericValue } from './settings.ts'

/** What the funnel calls each stage; a record's `etapa` is the place in this list. */
export const funnelStages = ['AGUARDANDO INATIVIDADE', 'NO FUNIL', 'COMPROU', 'FINALIZOU SEM AÇÃO', 'OPT-OUT'] as const

/** The minutes of silence that bring a customer into the funnel. An emptied field stands for the usual time. */
export const minutesToFunnel = (typed: NumericValue): number =>
  Number(typed === '' ? defaultSettings.TEMPO_INATIVIDADE_FOLLOW_UP : typed)

/** A customer whom the assistant reminds of the shop once he has gone silent. The file keeps this order of keys. */
export interface FollowUpRecord {
  nome?: string | null
  /** The chat's address; there is one record for each. */
  numero: string
  etapa: number
  status: (typeof funnelStages)[number]
  instanceId: string
  /** The last step that was sent, as text; the number 0 before the first. */
  idMsgRecebida: string | number
  /** "DD/MM/YYYY HH:mm:ss" by the computer's clock: every wait counts from here. */
  data: string
  dataUltimoFollowUp: string
  /** For the owner: "agora", "em 5 minutos", "-" after the last step. */
  proximoFollowUp: string
  /** The account that the customer wrote to. */
  user: { id: string; name: string; lid: string }
}

export const isFollowUpRecord = (value: unknown): value is FollowUpRecord =>
  v.is(v.looseObject({ numero: v.string(), data: v.string() }), value)

const records = v.pipe(v.array(v.custom<FollowUpRecord>(isFollowUpRecord)), v.readonly())

const edit = v.object({
  instanceId: v.string(),
  /** The whole list as the page has it. */
  followUpData: records,
  /** What the edit started from. Without it the list is saved as it comes. */
  base: v.optional(records),
})
export type FollowUpEdit = v.InferOutput<typeof edit>

export const followUpMessages = { load_followup: v.tuple([v.string()]) }
export const followUpCalls = { alterar_followUp: v.tuple([edit]), excluir_followUp: v.tuple([edit]) }

export interface FollowUpAnswers {
  alterar_followUp: { success: boolean }
  excluir_followUp: { success: boolean }
}

export interface FollowUpNotices {
  load_followup_reply: [records: readonly FollowUpRecord[], instanceId: string]
}
