import type { CampaignRecord, StagedPause } from './campaigns.ts'

/** The pauses of a careful campaign, round and round: each comes so many messages after the one before. */
export const stagedPauses: readonly StagedPause[] = [
  { apos: 20, pausaMin: 180, pausaMax: 600, nome: 'Pausa 1' },
  { apos: 15, pausaMin: 180, pausaMax: 360, nome: 'Pausa 2' },
  { apos: 30, pausaMin: 480, pausaMax: 900, nome: 'Pausa 3' },
  { apos: 35, pausaMin: 1200, pausaMax: 1200, nome: 'Pausa 4' },
]

/** Seconds between two messages of a careful campaign. */
export const carefulRest = { min: 45, max: 200 }
/** What every other campaign rests after so many messages as its owner likes, in seconds. */
const FIXED_PAUSE = 600

export type Paced = Pick<CampaignRecord, 'modoConservador'> & Partial<CampaignRecord>

/** Gives a careful campaign its pauses. */
export function withPauses<T extends Partial<CampaignRecord>>(campaign: T): T {
  if (!campaign.modoConservador) return campaign
  const { pausaAtual, mensagensEnviadasNoCiclo } = campaign
  return {
    ...campaign,
    pausasEscalonadas: [...stagedPauses],
    pausaAtual: pausaAtual || 0,
    mensagensEnviadasNoCiclo: mensagensEnviadasNoCiclo || 0,
  }
}

/** How long something lasts between two bounds, in seconds. */
type Draw = (min: number, max: number) => number

export const calcularDelayRandomico: Draw = (min, max) => min + Math.floor(Math.random() * (max - min + 1))

interface Rest {
  /** How the campaign's counters stand after the message. */
  counters: Partial<CampaignRecord>
  milliseconds: number
}

/**
 * What a campaign does between a message and the next. After the last one it takes a pause that is due, and no more.
 */
export function restAfter(campaign: Paced, isLast: boolean, draw: Draw = calcularDelayRandomico): Rest {
  const { totalEnviadas = 0, mensagensNoCiclo = 0 } = campaign
  const sent = { totalEnviadas: totalEnviadas + 1, mensagensNoCiclo: mensagensNoCiclo + 1 }
  const { pause, ...counters } = (campaign.modoConservador ? carefulPause : fixedPause)({ ...campaign, ...sent }, draw)
  const rest = isLast ? 0 : restBetween(campaign, draw)
  return { counters: { ...sent, ...counters }, milliseconds: (pause + rest) * 1000 }
}

type Pause = Partial<CampaignRecord> & { pause: number }

function carefulPause(campaign: Paced, draw: Draw): Pause {
  const { pausasEscalonadas: stages = [], pausaAtual = 0, cicloAtual, mensagensNoCiclo = 0 } = campaign
  const place = pausaAtual % stages.length || 0
  const stage = stages[place]
  if (!stage || !(mensagensNoCiclo >= stage.apos)) return { pause: 0 }
  const pause = draw(stage.pausaMin, stage.pausaMax)
  return { pause, pausaAtual: (place + 1) % stages.length, cicloAtual: (cicloAtual || 1) + 1, mensagensNoCiclo: 0 }
}

const fixedPause = ({ pausaAposMensagens, mensagensNoCiclo = 0 }: Paced): Pause => ({
  pause: pausaAposMensagens && mensagensNoCiclo % pausaAposMensagens === 0 ? FIXED_PAUSE : 0,
})

function restBetween({ modoConservador, intervaloMensagens = 0 }: Paced, draw: Draw): number {
  const rest = modoConservador ? carefulRest : intervaloMensagens
  return typeof rest === 'object' ? draw(rest.min, rest.max) : Number(rest) || 0
}

/** "1h 2m 5s", as the log writes how long something takes. */
export function formatarTempo(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000)
  const minutes = Math.floor(seconds / 60)
  const hours = Math.floor(minutes / 60)
  if (hours > 0) return `${hours}h ${minutes % 60}m ${seconds % 60}s`
  return minutes > 0 ? `${minutes}m ${seconds % 60}s` : `${seconds}s`
}
