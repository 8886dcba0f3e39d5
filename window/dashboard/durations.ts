import type { DurationKey, InstanceSettings } from '../../shared/settings.ts'

/** The fields of a waiting time, each with its seconds. */
const units = { days: 86400, hours: 3600, minutes: 60, seconds: 1 }
export type DurationUnit = keyof typeof units
export const durationUnits = Object.keys(units) as DurationUnit[]
type Parts = Record<DurationUnit, number>

/** What one of the stored total is in seconds. */
const totalUnits: Record<DurationKey, number> = {
  SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA: units.seconds,
  TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: units.seconds,
  HORAS_PARA_REATIVAR_IA: units.hours,
}

export const secondsOf = (settings: InstanceSettings, key: DurationKey): number =>
  Math.round(Number(settings[key] || 0) * totalUnits[key])

/** A waiting time as its four fields show it: as it was typed, since 90 seconds that became 1:30 would add up with the next digit. */
export function durationParts(settings: InstanceSettings, key: DurationKey): Parts {
  const total = secondsOf(settings, key)
  const typed = partsFrom(unit => Number(settings[`${key}_${unit}`] ?? 0))
  if (sumOf(typed) === total) return typed
  let rest = total
  return partsFrom(unit => {
    const part = Math.trunc(rest / units[unit])
    rest %= units[unit]
    return part
  })
}

const partsFrom = (part: (unit: DurationUnit) => number): Parts =>
  Object.fromEntries(durationUnits.map(unit => [unit, part(unit)])) as Parts

const sumOf = (parts: Parts): number => durationUnits.reduce((sum, unit) => sum + parts[unit] * units[unit], 0)

/** What is stored when one field of a waiting time changes: the new total and all four fields. */
export function withDurationPart(
  settings: InstanceSettings,
  key: DurationKey,
  unit: DurationUnit,
  typed: string,
): Partial<InstanceSettings> {
  const parts = { ...durationParts(settings, key), [unit]: Number.parseInt(typed, 10) || 0 }
  const stored = durationUnits.map(each => [`${key}_${each}`, parts[each]])
  return { [key]: sumOf(parts) / totalUnits[key], ...Object.fromEntries(stored) }
}
