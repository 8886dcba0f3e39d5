import type { FollowUpStep } from '../../../shared/settings.ts'

const units: Record<string, keyof FollowUpStep['tempo']> = { d: 'dias', h: 'horas', m: 'minutos' }

/** The texts that a silent customer gets one after another, each with its wait: "10m", "2h", "1d". */
export const stepsOf = (...steps: [wait: string, prompt: string][]): FollowUpStep[] =>
  steps.map(([wait, prompt], place) => {
    const tempo = { dias: '00', horas: '00', minutos: '00', [units[wait.at(-1)!]!]: wait.slice(0, -1).padStart(2, '0') }
    return { id: place + 1, prompt, tempo, midia: '' }
  })
