import type { FollowUpStep, NumericValue } from '../../../shared/settings.ts'

/** A waiting time as its fields hold it. */
export type Wait = Record<keyof FollowUpStep['tempo'], NumericValue>

export const noWait = { dias: '00', horas: '00', minutos: '00' }

const MOST_MINUTES = (45 * 24 + 23) * 60 + 59

/** What is stored of a typed waiting time: 90 minutes are an hour and a half. */
export function storedWait({ dias, horas, minutos }: Wait): FollowUpStep['tempo'] {
  const typed = (Number(dias) * 24 + Number(horas)) * 60 + Number(minutos)
  const minutes = Math.min(Math.max(0, Math.trunc(typed)), MOST_MINUTES)
  const twoDigits = (value: number) => String(Math.trunc(value)).padStart(2, '0')
  return {
    dias: twoDigits(minutes / 60 / 24),
    horas: twoDigits((minutes / 60) % 24),
    minutos: twoDigits(minutes % 60),
  }
}

export const isSameStep = (one: NumericValue, other: NumericValue): boolean => String(one) === String(other)

/** The smallest number from 1 upwards that no step has. */
export function nextFollowUpStepId(steps: FollowUpStep[]): string {
  let id = 1
  while (steps.some(step => isSameStep(step.id, id))) id++
  return String(id)
}

/** A step that is in the list already is replaced in its place, a new one comes last. */
export const withStep = (steps: FollowUpStep[], step: FollowUpStep): FollowUpStep[] =>
  steps.some(({ id }) => isSameStep(id, step.id))
    ? steps.map(each => (isSameStep(each.id, step.id) ? step : each))
    : [...steps, step]
