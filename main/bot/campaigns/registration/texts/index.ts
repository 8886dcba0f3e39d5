import { carefulRest, stagedPauses } from '../../../../../shared/pacing.ts'
import { byLanguage, dayAsRead } from '../../../util/index.ts'
import type { CampaignDraft } from '../draft.ts'
import { english } from './english.ts'
import { portuguese, type Texts } from './portuguese.ts'
import { spanish } from './spanish.ts'

export type { Texts }

export const textsOf = byLanguage({ pt: portuguese, en: english, es: spanish })

/** Explains the careful mode, with its pauses. */
export const carefulMode = ({ careful }: Texts): string =>
  [
    careful.begin(carefulRest.min, carefulRest.max),
    ...stagedPauses.map(({ apos, pausaMin, pausaMax }, index) =>
      careful.pause(index + 1, apos, [pausaMin / 60, pausaMax / 60]),
    ),
    careful.end,
  ].join('\n')

const MOST_SHOWN = 50

/** Enough of a campaign's text to know it by. */
const beginOf = (text: string): string =>
  // The cut may leave half of an emoji.
  text.slice(0, MOST_SHOWN).replace(/[\ud800-\udbff]$/, '') + (text.length > MOST_SHOWN ? '...' : '')

export function summaryOf(draft: CampaignDraft, { summary: says }: Texts): string {
  const { nomeMidia, tamanho = 0, mensagem, tipo, numeros } = draft
  const [date, time] = draft.dataHoraInicio.split('T') as [string, string]
  const interval = draft.modoConservador ? `${carefulRest.min}-${carefulRest.max}` : `${draft.intervaloMensagens}`
  return [
    `*📋 ${says.title}*\n`,
    nomeMidia ? `📁 ${says.file}: ${nomeMidia} (${(tamanho / 1024).toFixed(1)} KB)` : `📁 ${says.noFile}`,
    `💬 ${says.text}: ${beginOf(mensagem)}`,
    `✍️ ${says.option}: ${tipo === 'ia' ? says.varied : says.asWritten}`,
    `👥 ${says.contacts(numeros.length)}`,
    `📅 ${says.start}: ${dayAsRead(draft.instanceId, date)} ${time}`,
    `⏱️ ${says.interval(interval)}`,
    // The careful mode has its own pauses, which its owner has just read.
    ...(draft.modoConservador ? [] : [`⏸️ ${says.pause(draft.pausaAposMensagens)}`]),
    `\n${says.confirm}`,
  ].join('\n')
}
