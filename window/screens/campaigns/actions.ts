import type { CampaignRecord } from '../../../shared/campaigns.ts'
import { blockedBy } from '../../../shared/phone-numbers.ts'
import { currentSettings, useDashboard } from '../../dashboard/index.ts'
import { suggest } from '../../dialogs/system/index.ts'
import { formatNumber, translate } from '../../i18n/index.ts'
import { ask, call, on } from '../../shell.ts'
import { refuse, toast } from '../../ui/toast.ts'
import { type CampaignForm, campaignFrom } from './form.ts'

const risks = `⚠️ AVISO IMPORTANTE ⚠️

Ao iniciar um disparo em massa, você assume todos os riscos associados, incluindo:

• Bloqueio temporário ou permanente do número
• Banimento da conta do WhatsApp
• Restrições de funcionalidades

O WhatsApp possui políticas rigorosas contra spam e disparos em massa.

Você aceita os riscos e deseja continuar?`

export const acceptsRisks = (): Promise<boolean> => suggest(risks, 'Aceitar e continuar')

/** How many of the numbers have been looked up. */
export interface Checked {
  done: number
  total: number
}

/**
 * Hands a campaign to the main process, once WhatsApp has said which of its numbers have an account. That takes
 * minutes for thousands, so all is taken as it was at the click. Whether the campaign is stored now.
 */
export async function submitCampaign(
  form: CampaignForm,
  edited: CampaignRecord | undefined,
  onProgress: (checked: Checked) => void,
): Promise<boolean> {
  const { selectedInstance: instanceId } = useDashboard.getState()
  const campaign = campaignFrom(form, edited)
  if (!form.mensagem.trim()) return refuse('Por favor, escreva uma mensagem ou prompt.')
  if (!form.numeros.trim()) return refuse('Por favor, adicione pelo menos um número.')
  if (!campaign.dataHoraInicio) return refuse('Por favor, defina a data e hora de início.')
  const allowed = withoutBlocked(campaign.numeros)
  const notes = noteOnBlocked(campaign.numeros.length - allowed.length)
  if (allowed.length === 0) return refuse(['Nenhum número válido encontrado.', ...notes])
  const numeros = await accountsAmong(allowed, edited, instanceId, onProgress)
  if (!numeros) return refuse(translate('campaigns.notChecked'))
  if (numeros.length === 0) return refuse(['Nenhum número válido encontrado no WhatsApp.', ...notes])
  const midia = form.picked ? await copy(form.picked.path, instanceId) : campaign.midia
  if (form.picked && !midia) return refuse('Erro ao copiar o arquivo.')
  notes.push(
    `Validação concluída: ${formatNumber(numeros.length)} números válidos de ${formatNumber(allowed.length)} processados.`,
  )
  const channel = edited ? 'UPDATE_CAMPANHA' : 'ADD_CAMPANHA'
  const stored = { instanceId, campanha: { ...campaign, instanceId, numeros, midia } }
  return tellOutcome(channel, ask(channel, `${channel}_reply`, stored), notes)
}

function withoutBlocked(numbers: string[]): string[] {
  const isBlocked = blockedBy(currentSettings().BLACKLIST_DISPARO_INTELIGENTE)
  return numbers.filter(number => !isBlocked(number))
}

const noteOnBlocked = (count: number): string[] =>
  count > 0 ? [`🚫 ${formatNumber(count)} número(s) bloqueado(s) pela Blacklist Global e removido(s) da campanha.`] : []

/** The accounts behind the numbers. Those that an edited campaign has already are not looked up again. */
async function accountsAmong(
  numbers: string[],
  edited: CampaignRecord | undefined,
  instanceId: string,
  onProgress: (checked: Checked) => void,
): Promise<string[] | undefined> {
  const known = new Set(edited?.numeros)
  const unknown = numbers.filter(number => !known.has(number))
  const kept = numbers.filter(number => known.has(number))
  if (unknown.length === 0) return kept
  onProgress({ done: 0, total: unknown.length })
  const stop = on('numbers-checked', checked => checked.instanceId === instanceId && onProgress(checked))
  try {
    return [...new Set([...kept, ...(await call('check-whatsapp-numbers', { instanceId, numbers: unknown }))])]
  } catch {
    return undefined
  } finally {
    stop()
  }
}

/** The name under which a campaign's file is kept. */
const copy = (path: string, instanceId: string): Promise<string | null> =>
  call('copiar-arquivo-disparoInteligente', path, instanceId).catch(() => null)

/** Deletes a campaign at once, and then its file, which no number needs any more. */
export async function deleteCampaign({ id, midia }: CampaignRecord): Promise<void> {
  const { selectedInstance: instanceId } = useDashboard.getState()
  const answer = ask('DELETE_CAMPANHA', 'DELETE_CAMPANHA_reply', { instanceId, campanhaId: id })
  if (!(await tellOutcome('DELETE_CAMPANHA', answer)) || !midia) return
  const isDeleted = await call('excluir-arquivo-disparoInteligente', midia, instanceId).catch(() => false)
  if (!isDeleted) toast.error('Erro ao excluir o arquivo do sistema.')
}

const words = {
  ADD_CAMPANHA: ['adicionada', 'adicionar'],
  UPDATE_CAMPANHA: ['atualizada', 'atualizar'],
  DELETE_CAMPANHA: ['excluída', 'excluir'],
} as const

type Answer = Promise<[{ success: boolean; error?: string }]>

/** Says what became of a change. Whether it was made. */
async function tellOutcome(change: keyof typeof words, answer: Answer, notes: string[] = []): Promise<boolean> {
  const [done, undone] = words[change]
  const [{ success, error }] = await answer.catch(({ message }) => [{ success: false, error: message }] as const)
  if (!success) return refuse(`Erro ao ${undone} campanha: ${error}`)
  toast.success([`Campanha ${done} com sucesso!`, ...notes])
  return true
}
