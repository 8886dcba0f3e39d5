import { type FollowUpRecord, minutesToFunnel } from '../../../shared/followups.ts'
import type { FollowUpStep, InstanceSettings } from '../../../shared/settings.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { atStage, stage } from './records.ts'

/** The news that a minute brings to a customer. */
interface Minute {
  changes?: Partial<FollowUpRecord>
  /** The minutes of silence after which he has just come into the funnel. */
  enteredAfter?: number
  /** He is to get this step now, however late it is. */
  due?: FollowUpStep
}

/** Has a customer who has been silent for so many milliseconds come into the funnel, get his next step, or leave. */
export function afterMinute(
  record: FollowUpRecord,
  settings: Pick<InstanceSettings, 'TEMPO_INATIVIDADE_FOLLOW_UP' | 'TABEL_FOLLOW_UP'>,
  silence: number,
): Minute {
  if (record.etapa === stage.waiting) {
    const enteredAfter = Math.floor(silence / MINUTE_MS)
    if (!(enteredAfter >= minutesToFunnel(settings.TEMPO_INATIVIDADE_FOLLOW_UP))) return {}
    const entry = atStage(stage.inFunnel)
    const { changes, due } = afterMinute({ ...record, ...entry }, settings, 0)
    return { changes: { ...entry, ...changes }, enteredAfter, due }
  }
  const next = getNextFollowUp(record, settings.TABEL_FOLLOW_UP)
  if (!next) return {}
  if (next === 'ultimo') return { changes: { ...atStage(stage.finished), proximoFollowUp: '-' } }
  const left = waitBefore(next) - silence
  const proximoFollowUp = getTempoRestanteFollowUp(left)
  return {
    changes: proximoFollowUp === record.proximoFollowUp ? undefined : { proximoFollowUp },
    due: left <= 0 ? next : undefined,
  }
}

/** "ultimo" after the last step, or after one that the table no longer holds; nothing while it is empty. */
export function getNextFollowUp(
  { idMsgRecebida }: Pick<FollowUpRecord, 'idMsgRecebida'>,
  steps: FollowUpStep[],
): FollowUpStep | 'ultimo' | undefined {
  if (steps.length === 0) return undefined
  const latest = String(idMsgRecebida)
  const place = steps.findIndex(({ id }) => String(id) === latest)
  if (place < 0 && latest !== '0') return 'ultimo'
  return steps[place + 1] ?? 'ultimo'
}

/** An empty field counts as 0. */
function waitBefore({ tempo }: FollowUpStep): number {
  const [days, hours, minutes] = [tempo.dias, tempo.horas, tempo.minutos].map(text => Number.parseInt(text, 10) || 0)
  return ((days! * 24 + hours!) * 60 + minutes!) * MINUTE_MS
}

/** The time until the next step, as the owner reads it. */
export function getTempoRestanteFollowUp(milliseconds: number): string {
  if (milliseconds <= 0) return 'agora'
  const minutes = Math.floor(milliseconds / MINUTE_MS)
  if (minutes < 60) return `em ${minutes} minutos`
  const hours = Math.floor(minutes / 60)
  return hours < 24 ? `em ${hours} horas` : `em ${Math.floor(hours / 24)} dias`
}
