import type { CampaignRecord } from '../../../../shared/campaigns.ts'

/** The campaign as far as its owner has described it. */
export interface CampaignDraft extends Omit<CampaignRecord, 'id'> {
  instanceId: string
  /** The size of its file in bytes. */
  tamanho?: number
}

export const newDraft = (instanceId: string): CampaignDraft => ({
  tipo: 'ia',
  mensagem: '',
  numeros: [],
  dataHoraInicio: '',
  midia: '',
  intervaloMensagens: 30,
  pausaAposMensagens: 10,
  modoConservador: false,
  instanceId,
  numerosDisparado: [],
  status: 'em aguardo',
  totalEnviadas: 0,
  cicloAtual: 1,
  mensagensNoCiclo: 0,
})

/** The stages of the registration, in their order. */
export type Etapa =
  | 'senha'
  | 'arquivo-resposta'
  | 'arquivo'
  | 'texto'
  | 'opcao-texto'
  | 'contatos'
  | 'data-hora'
  | 'opcao-intervalo'
  | 'intervalo'
  | 'pausa'
  | 'responsabilidade'
  | 'confirmacao'

export interface Registration {
  etapa: Etapa
  draft: CampaignDraft
}
