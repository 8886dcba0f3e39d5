import { create } from 'zustand'
import type { CampaignRecord } from '../../../shared/campaigns.ts'
import { blockedBy } from '../../../shared/phone-numbers.ts'
import { currentSettings, endForm, useDashboard } from '../../dashboard/index.ts'
import { suggest } from '../../dialogs/system/index.ts'
import { formatDate, formatNumber, translate, translateTold } from '../../i18n/index.ts'
import { ask, call, on } from '../../shell.ts'
import { refuse, toast } from '../../ui/toast.ts'
import { type CampaignForm, campaignForm, campaignFrom } from './form.ts'

/** Whether a campaign is all there, and its owner accepts what it may cost him. */
export async function confirmCampaign(form: CampaignForm): Promise<boolean> {
  if (!form.mensagem.trim()) return refuse(translate('campaigns.noText'))
  if (!form.numeros.trim()) return refuse(translate('campaigns.nobody'))
  if (!form.dia || !form.hora) return refuse(translate('campaigns.noStart'))
  const start = `${formatDate(form.dia)} ${form.hora}`
  const hasPassed = new Date(`${form.dia}T${form.hora}`) < new Date()
  const notes = hasPassed ? [translate('campaigns.hasPassed', { start })] : []
  return suggest([...notes, translate('campaigns.risks')].join('\n\n'), translate('campaigns.accept'))
}

/** How many of a campaign's numbers have been looked up. */
export interface Checked {
  done: number
  total: number
}

/** By account, while its campaign is handed in. */
const useSubmissions = create<ReadonlyMap<string, Checked>>(() => new Map())

/** How far the campaign of the account on display is handed in; nothing while its owner can write. */
export function useSubmission(): Checked | undefined {
  const instanceId = useDashboard(state => state.selectedInstance)
  return useSubmissions(submissions => submissions.get(instanceId))
}

/** Hands a campaign in and empties the form; what could not be stored stays there. */
export async function submitCampaign(form: CampaignForm, edited: CampaignRecord | undefined): Promise<void> {
  const { selectedInstance: instanceId } = useDashboard.getState()
  const tell = (checked: Checked) => useSubmissions.setState(all => new Map(all).set(instanceId, checked), true)
  tell({ done: 0, total: 0 })
  if (await storeCampaign(form, edited, instanceId, tell)) endForm(campaignForm, instanceId)
  useSubmissions.setState(all => new Map([...all].filter(([id]) => id !== instanceId)), true)
}

/**
 * Hands a campaign to the main process, once WhatsApp has said which of its numbers have an account, which takes
 * minutes for thousands. Whether the campaign is stored now.
 */
async function storeCampaign(
  form: CampaignForm,
  edited: CampaignRecord | undefined,
  instanceId: string,
  onProgress: (checked: Checked) => void,
): Promise<boolean> {
  const campaign = campaignFrom(form, edited)
  const allowed = withoutBlocked(campaign.numeros)
  const notes = noteOnBlocked(campaign.numeros.length - allowed.length)
  if (allowed.length === 0) return refuse([translate('campaigns.noneValid'), ...notes])
  const numeros = await accountsAmong(allowed, edited, instanceId, onProgress)
  if (!numeros) return refuse(translate('campaigns.notChecked'))
  if (numeros.length === 0) return refuse([translate('campaigns.noAccounts'), ...notes])
  const midia = form.picked ? await copy(form.picked.path, instanceId) : campaign.midia
  if (form.picked && !midia) return refuse(translate('campaigns.notCopied'))
  notes.push(translate('campaigns.valid', { valid: formatNumber(numeros.length), total: formatNumber(allowed.length) }))
  const hasEverybody = edited && numeros.every(number => edited.numerosDisparado?.includes(number))
  if (hasEverybody) notes.push(translate('campaigns.reachesNobody'))
  else if (!useDashboard.getState().drafts.get(instanceId)?.saved.DISPARO_INTELIGENTE_ATIVO) {
    notes.push(translate('campaigns.isOff'))
  }
  const channel = edited ? 'UPDATE_CAMPANHA' : 'ADD_CAMPANHA'
  const stored = { instanceId, campanha: { ...campaign, instanceId, numeros, midia } }
  return tellOutcome(channel, ask(channel, `${channel}_reply`, stored), notes)
}

function withoutBlocked(numbers: string[]): string[] {
  const isBlocked = blockedBy(currentSettings().BLACKLIST_DISPARO_INTELIGENTE)
  return numbers.filter(number => !isBlocked(number))
}

const noteOnBlocked = (count: number): string[] =>
  count > 0 ? [translate('campaigns.blocked', { count: formatNumber(count) })] : []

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
  if (!isDeleted) toast.error(translate('campaigns.notDeleted'))
}

/** Has a paused campaign go on. */
export async function continueCampaign({ id }: CampaignRecord): Promise<void> {
  const { selectedInstance: instanceId } = useDashboard.getState()
  const answer = call('continue-campaign', { instanceId, campanhaId: id })
  await tellOutcome(
    'UPDATE_CAMPANHA',
    answer.then(outcome => [outcome]),
  )
}

type Change = 'ADD_CAMPANHA' | 'UPDATE_CAMPANHA' | 'DELETE_CAMPANHA'
type Answer = Promise<[{ success: boolean; error?: string }]>

/** Says what became of a change. Whether it was made. */
async function tellOutcome(change: Change, answer: Answer, notes: string[] = []): Promise<boolean> {
  const [{ success, error }] = await answer.catch(({ message }) => [{ success: false, error: message }] as const)
  if (!success) return refuse(translate(`campaigns.${change}_failed`, { error: translateTold(error ?? '') }))
  toast.success([translate(`campaigns.${change}`), ...notes])
  return true
}
