import type { FollowUpRecord } from '../../../shared/followups.ts'
import type { FollowUpStep, InstanceSettings } from '../../../shared/settings.ts'
import { MINUTE_MS, SECOND_MS } from '../../../shared/units.ts'
import { convertToISODate, getCurrentFormattedDate } from '../util/index.ts'
import { atEnd, atStage, stage } from './records.ts'

/**
 * What a customer in the funnel gets next, and when: "ultimo" after the last step; nothing where the table no longer
 * holds the record's step, or where nobody can tell since when it waits.
 */
export function getNextFollowUpWithTime(
  { idMsgRecebida, data }: FollowUpRecord,
  steps: FollowUpStep[],
): { step: FollowUpStep; dueAt: number } | 'ultimo' | undefined {
  const latest = String(idMsgRecebida)
  const place = steps.findIndex(({ id }) => String(id) === latest)
  if (steps.length === 0 || (place < 0 && latest !== '0')) return undefined
  const step = steps[place + 1]
  if (!step) return 'ultimo'
  const dueAt = convertToISODate(data).getTime() + waitBefore(step)
  return Number.isNaN(dueAt) ? undefined : { step, dueAt }
}

/** An empty field counts as 0. */
function waitBefore({ tempo }: FollowUpStep): number {
  const [days, hours, minutes] = [tempo.dias, tempo.horas, tempo.minutos].map(text => Number.parseInt(text, 10) || 0)
  return ((days! * 24 + hours!) * 60 + minutes!) * MINUTE_MS
}

/** How the owner reads what is left until the next step. */
export function getTempoRestanteFollowUp(milliseconds: number): string {
  if (milliseconds <= 0) return 'agora'
  const minutes = Math.floor(milliseconds / MINUTE_MS)
  if (minutes < 60) return `em ${minutes} minutos`
  const hours = Math.floor(minutes / 60)
  return hours < 24 ? `em ${hours} horas` : `em ${Math.floor(hours / 24)} dias`
}

/**
 * Whether a message has broken the silence that a record counts from a whole second on. Of the hour that comes twice
 * when summer time ends, the record's time means the first.
 */
export const isBroken = ({ data }: FollowUpRecord, wroteAt: number): boolean =>
  wroteAt >= convertToISODate(data).getTime() + SECOND_MS && getCurrentFormattedDate(new Date(wroteAt)) !== data

interface Minute {
  /** The same list when nothing has changed. */
  records: readonly FollowUpRecord[]
  /** Who has just come into the funnel, after so many minutes of silence. */
  entered: { record: FollowUpRecord; minutes: number }[]
  /** Who is to get a step now. */
  due: { record: FollowUpRecord; step: FollowUpStep }[]
}

/** What a minute has to know of a customer besides his record. */
export interface Circumstances {
  /** When he or a person of the shop last wrote. */
  wroteAt(record: FollowUpRecord): number
  /** Whether he has got what he wanted: he is on the list again when he writes about something else. */
  isServed(record: FollowUpRecord): boolean
  /** Whether nothing is to be sent to him. */
  rests(record: FollowUpRecord): boolean
  /** Whether what falls due at this time is never sent: the entry into the funnel, or a step. */
  isDropped(record: FollowUpRecord, dueAt: number, step?: FollowUpStep): boolean
}

/**
 * What a minute brings: silent customers come into the funnel, and those who have had every step leave it. Where a
 * person speaks with a customer no turn keeps the record up to date.
 */
export function afterMinute(
  records: readonly FollowUpRecord[],
  settings: InstanceSettings,
  now: Date,
  { wroteAt, isServed, rests, isDropped }: Circumstances,
): Minute {
  const entered: Minute['entered'] = []
  const due: Minute['due'] = []
  const data = getCurrentFormattedDate(now)

  function heard(record: FollowUpRecord): FollowUpRecord {
    const latest = wroteAt(record)
    return isBroken(record, latest) ? { ...record, data: getCurrentFormattedDate(new Date(latest)) } : record
  }

  function comesIn(record: FollowUpRecord): FollowUpRecord {
    const silentSince = convertToISODate(record.data).getTime()
    const dueAt = silentSince + Number(settings.TEMPO_INATIVIDADE_FOLLOW_UP) * MINUTE_MS
    // Who waits for the shop, or has done so in vain, is silent only from the next word on.
    if (!(dueAt <= now.getTime()) || isDropped(record, dueAt)) return record
    const inFunnel = { ...record, ...atStage(stage.inFunnel, data) }
    entered.push({ record: inFunnel, minutes: Math.floor((now.getTime() - silentSince) / MINUTE_MS) })
    return inFunnel
  }

  /** Passes over the steps that are dropped. Where none is left, the customer gets nothing until somebody writes again. */
  function nextOf(record: FollowUpRecord): ReturnType<typeof getNextFollowUpWithTime> {
    const next = getNextFollowUpWithTime(record, settings.TABEL_FOLLOW_UP)
    if (typeof next !== 'object' || next.dueAt > now.getTime()) return next
    const { step, dueAt } = next
    if (!isDropped(record, dueAt, step)) return next
    const later = nextOf({ ...record, idMsgRecebida: step.id, data: getCurrentFormattedDate(new Date(dueAt)) })
    return later === 'ultimo' ? undefined : later
  }

  function waits(record: FollowUpRecord): FollowUpRecord {
    const next = nextOf(record)
    if (next === 'ultimo') return { ...record, ...atEnd(data) }
    if (!next) return resting(record)
    const left = next.dueAt - now.getTime()
    const proximoFollowUp = getTempoRestanteFollowUp(left)
    const waiting = proximoFollowUp === record.proximoFollowUp ? record : { ...record, proximoFollowUp }
    if (left <= 0) due.push({ record: waiting, step: next.step })
    return waiting
  }

  const after = records.flatMap(old => {
    const isWaitedFor = old.etapa === stage.waiting || old.etapa === stage.inFunnel
    if (!isWaitedFor) return old
    if (isServed(old)) return []
    if (rests(old)) return resting(old)
    const current = heard(old)
    const record = current.etapa === stage.waiting ? comesIn(current) : current
    return record.etapa === stage.inFunnel ? waits(record) : record
  })
  const isSame = after.length === records.length && after.every((record, index) => record === records[index])
  return { records: isSame ? records : after, entered, due }
}

const resting = (record: FollowUpRecord): FollowUpRecord =>
  record.proximoFollowUp === '-' ? record : { ...record, proximoFollowUp: '-' }
