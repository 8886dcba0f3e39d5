import type { CampaignRecord } from '../../../shared/campaigns.ts'
import type { NumericValue } from '../../../shared/settings.ts'
import type { FormKind } from '../../dashboard/index.ts'
import type { PickedFile } from '../../ui/files/index.ts'
import { type NumberFile, numbersTyped } from '../../ui/numbers/index.ts'

/** A campaign as the owner writes it. */
export interface CampaignForm {
  /** The campaign that gets what is written; without one it becomes a new one. */
  id?: number
  tipo: CampaignRecord['tipo']
  mensagem: string
  /** One in each line. */
  numeros: string
  /** "YYYY-MM-DD" and "HH:MM", or nothing yet. */
  dia: string
  hora: string
  modoConservador: boolean
  intervalo: NumericValue
  pausa: NumericValue
  /** The file that an edited campaign has already. */
  midia: string | null
  picked?: PickedFile
  /** The last file whose numbers were added. */
  imported?: NumberFile
}

const INTERVAL_SECONDS = 30
const MESSAGES_TO_PAUSE = 10

const empty: CampaignForm = {
  tipo: 'texto-fixo',
  mensagem: '',
  numeros: '',
  dia: '',
  hora: '',
  modoConservador: false,
  intervalo: INTERVAL_SECONDS,
  pausa: MESSAGES_TO_PAUSE,
  midia: null,
}

export const campaignForm: FormKind<CampaignForm> = { label: 'campaigns.title', empty }

/** A campaign for its owner to edit. */
export function formOf(campaign: CampaignRecord): CampaignForm {
  const { dataHoraInicio = '', intervaloMensagens: interval, pausaAposMensagens, modoConservador, midia } = campaign
  const [dia = '', hora = ''] = dataHoraInicio.split('T')
  return {
    id: campaign.id,
    tipo: campaign.tipo,
    mensagem: campaign.mensagem,
    // With the plus sign nobody takes a number from abroad for one of Brazil.
    numeros: campaign.numeros.map(number => `+${number}`).join('\n'),
    dia,
    hora,
    modoConservador: Boolean(modoConservador),
    intervalo: (typeof interval === 'object' ? interval.min : interval) || INTERVAL_SECONDS,
    pausa: pausaAposMensagens || MESSAGES_TO_PAUSE,
    midia: midia || null,
  }
}

/** What the form says. How far an edited campaign has come is the main process's to say. */
export function campaignFrom(
  form: CampaignForm,
  edited?: CampaignRecord,
): CampaignRecord & { intervaloMensagens: number } {
  return {
    id: edited?.id ?? Date.now(),
    tipo: form.tipo,
    mensagem: form.mensagem,
    numeros: readNumbers(form.numeros).numbers,
    dataHoraInicio: form.dia && form.hora && `${form.dia}T${form.hora}`,
    // The file lies with the campaign for which it was chosen.
    midia: edited ? form.midia : null,
    nomeMidia: form.picked?.name ?? edited?.nomeMidia,
    intervaloMensagens: wholeNumber(form.intervalo) || INTERVAL_SECONDS,
    pausaAposMensagens: wholeNumber(form.pausa) || MESSAGES_TO_PAUSE,
    modoConservador: form.modoConservador,
    ...(!edited && {
      numerosDisparado: [],
      status: 'em aguardo',
      totalEnviadas: 0,
      cicloAtual: 1,
      mensagensNoCiclo: 0,
    }),
  }
}

const wholeNumber = (typed: NumericValue): number => Math.max(0, Math.trunc(Number(typed)) || 0)

/** The numbers in a text, each once, and what stands there besides. */
export function readNumbers(text: string): { numbers: string[]; others: string[] } {
  const { numbers, others } = numbersTyped(text)
  return { numbers: [...new Set(numbers)], others }
}
