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

/** The settings key and the unit behind the name of a waiting time's field. */
export function durationField(name: string): [DurationKey, DurationUnit] | undefined {
  const [, key, unit] = /^(.+)_(days|hours|minutes|seconds)$/.exec(name) ?? []
  return key && key in totalUnits ? [key as DurationKey, unit as DurationUnit] : undefined
}

export const secondsOf = (settings: InstanceSettings, key: DurationKey): number =>
  Math.round(Number(settings[key] || 0) * totalUnits[key])

/** A waiting time as its four fields show it. */
export function durationParts(settings: InstanceSettings, key: DurationKey): Parts {
  let rest = secondsOf(settings, key)
  const parts = { days: 0, hours: 0, minutes: 0, seconds: 0 }
  for (const unit of durationUnits) {
    parts[unit] = Math.trunc(rest / units[unit])
    rest %= units[unit]
  }
  if (key !== 'SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA') return parts
  // This one is shown as it was typed: 90 seconds stay 90 seconds.
  const typed = durationUnits.map(unit => [unit, settings[`${key}_${unit}`] ?? parts[unit]])
  return Object.fromEntries(typed)
}

/** What is stored when one field of a waiting time changes: the new total and all four fields. */
export function withDurationPart(
  settings: InstanceSettings,
  key: DurationKey,
  unit: DurationUnit,
  typed: string,
): Partial<InstanceSettings> {
  const parts = { ...durationParts(settings, key), [unit]: Number.parseInt(typed, 10) || 0 }
  const seconds = durationUnits.reduce((sum, each) => sum + parts[each] * units[each], 0)
  const stored = durationUnits.map(each => [`${key}_${each}`, parts[each]])
  return { [key]: seconds / totalUnits[key], ...Object.fromEntries(stored) }
}
