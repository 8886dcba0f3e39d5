export type CampaignStatus = 'em aguardo' | 'em execução' | 'concluido' | 'pausado'

/** One stage of conservative pacing: after so many messages a pause between two bounds, in seconds. */
export interface StagedPause {
  apos: number
  pausaMin: number
  pausaMax: number
  nome: string
  /** Added by the window for display. */
  pausaMedia?: number
}

export interface CampaignRecord {
  /** The time of creation in milliseconds. */
  id: number
  tipo: 'texto-fixo' | 'ia'
  mensagem: string
  /** Digits with the country code, in sending order. */
  numeros: string[]
  /** Local time, "YYYY-MM-DDTHH:mm". */
  dataHoraInicio: string
  /** A file name in the instance's campaign folder. */
  midia?: string | null
  /** Seconds. */
  intervaloMensagens: number | { min: number; max: number }
  pausaAposMensagens: number
  modoConservador: boolean
  instanceId?: string
  numerosDisparado?: string[]
  status?: CampaignStatus
  totalEnviadas?: number
  cicloAtual?: number
  mensagensNoCiclo?: number
  pausasEscalonadas?: StagedPause[]
  pausaAtual?: number
  mensagensEnviadasNoCiclo?: number
}
