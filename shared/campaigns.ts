import * as v from 'valibot'

export type CampaignStatus = 'em aguardo' | 'em execução' | 'concluido' | 'pausado'

/** One stage of conservative pacing: after so many messages a pause between two bounds, in seconds. */
export interface StagedPause {
  apos: number
  pausaMin: number
  pausaMax: number
  nome: string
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
  /** A file name in the account's campaign folder. */
  midia?: string | null
  /** What the owner calls that file, and under which name customers get it; without it, the name in the folder. */
  nomeMidia?: string
  /** Seconds. */
  intervaloMensagens: number | { min: number; max: number }
  pausaAposMensagens: number
  modoConservador: boolean
  instanceId?: string
  /** The numbers that it need not reach any more. */
  numerosDisparado?: string[]
  status?: CampaignStatus
  totalEnviadas?: number
  cicloAtual?: number
  mensagensNoCiclo?: number
  pausasEscalonadas?: StagedPause[]
  pausaAtual?: number
  mensagensEnviadasNoCiclo?: number
}

const fileKinds = {
  image: ['jpg', 'jpeg', 'png', 'gif', 'webp'],
  video: ['mp4', 'mkv', 'avi', 'mov'],
  audio: ['mp3', 'wav', 'ogg', 'm4a'],
  document: ['pdf', 'doc', 'docx', 'txt'],
} as const

export type CampaignFileKind = keyof typeof fileKinds

/** The endings of all files that campaigns can send, without their dots. */
export const campaignFileEndings: string[] = Object.values(fileKinds).flat()

/** The kind of message that a campaign makes of a file with this name; nothing where it cannot send it. */
export function campaignFileKind(name: string): CampaignFileKind | undefined {
  const ending = /[^.]\.([^.]+)$/.exec(name)?.[1]?.toLowerCase()
  const kinds = Object.keys(fileKinds) as CampaignFileKind[]
  return kinds.find(kind => fileKinds[kind].some(known => known === ending))
}

/** The word with which an owner registers a campaign over chat. */
export const REGISTRATION_WORD = 'disparo'

export const isCampaign = (value: unknown): value is CampaignRecord =>
  v.is(v.looseObject({ id: v.number(), numeros: v.array(v.string()) }), value)

/** The numbers that a campaign has yet to reach, in sending order and each once. */
export function pendingNumbers({ numeros, numerosDisparado }: CampaignRecord): string[] {
  const seen = new Set(numerosDisparado)
  return numeros.filter(number => !seen.has(number) && seen.add(number))
}

const stored = v.tuple([v.object({ instanceId: v.string(), campanha: v.custom<CampaignRecord>(isCampaign) })])
const named = v.tuple([v.object({ instanceId: v.string(), campanhaId: v.number() })])

export const campaignMessages = {
  LOAD_CAMPANHAS: v.tuple([v.string()]),
  ADD_CAMPANHA: stored,
  UPDATE_CAMPANHA: stored,
  DELETE_CAMPANHA: named,
  GET_CAMPANHA_BY_ID: named,
}

export const campaignCalls = {
  /** Has a paused campaign go on. */
  'continue-campaign': named,
  /** Answers with the numbers that have an account, as WhatsApp writes them; rejects while the account is offline. */
  'check-whatsapp-numbers': v.tuple([v.object({ instanceId: v.string(), numbers: v.array(v.string()) })]),
}

export interface CampaignAnswers {
  'continue-campaign': Outcome
  'check-whatsapp-numbers': string[]
}

/** What has become of an edit in the window. */
export interface Outcome {
  success: boolean
  error?: string
}

export interface CampaignNotices {
  /** Comes when it is asked for, and whenever a campaign begins, ends or is registered over chat. */
  LOAD_CAMPANHAS_reply: [campaigns: readonly CampaignRecord[], instanceId: string]
  /** Comes without being asked for, with the campaign, when one was registered over chat. */
  ADD_CAMPANHA_reply: [Outcome & { campanha?: CampaignRecord }]
  UPDATE_CAMPANHA_reply: [Outcome]
  DELETE_CAMPANHA_reply: [Outcome]
  GET_CAMPANHA_BY_ID_reply: [Outcome & { campanha: CampaignRecord | null }]
  'numbers-checked': [{ instanceId: string; done: number; total: number }]
}
