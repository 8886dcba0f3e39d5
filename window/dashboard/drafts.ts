import { channels } from '../../shared/channels.ts'
import { defaultSettings } from '../../shared/defaults.ts'
import { copyOver, isSameRecord, mergeEdits } from '../../shared/merge.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { translate } from '../i18n/index.ts'
import { ask } from '../shell.ts'
import { toast } from '../ui/toast.ts'
import { deleteUnusedFiles } from './files.ts'
import { unfinishedForms } from './forms.ts'
import { type DashboardState, type Draft, useDashboard } from './store.ts'

type Change = Partial<InstanceSettings> | ((settings: InstanceSettings) => Partial<InstanceSettings>)

/** The selected account's settings with the owner's edits; until they arrive, what a new account starts with. */
const settingsOf = ({ drafts, selectedInstance }: DashboardState): InstanceSettings =>
  drafts.get(selectedInstance)?.settings ?? defaultSettings

/** One setting of the selected account; the component is drawn anew only when this one changes. */
export function useSetting<K extends keyof InstanceSettings>(key: K): InstanceSettings[K] {
  return useDashboard(state => settingsOf(state)[key])
}

/** What a component makes of several settings: a text, a number, or a part of the record as it stands. */
export function useSettings<T>(select: (settings: InstanceSettings) => T): T {
  return useDashboard(state => select(settingsOf(state)))
}

/** The same of the settings by which customers are answered, whatever the owner has edited since; nothing until they are there. */
export function useSavedSettings<T>(select: (saved: InstanceSettings) => T): T | undefined {
  return useDashboard(({ drafts, selectedInstance }) => {
    const saved = drafts.get(selectedInstance)?.saved
    return saved && select(saved)
  })
}

export const currentSettings = (): InstanceSettings => settingsOf(useDashboard.getState())

/** Whether an account, without a name the one on display, has edits that the main process doesn't know. */
export function isUnsaved({ drafts, selectedInstance }: DashboardState, instanceId = selectedInstance): boolean {
  const draft = drafts.get(instanceId)
  return draft !== undefined && !isSameRecord(draft.settings, draft.saved)
}

/** Whether anything that was written would be lost with the window: of one account, or of any. */
export const hasUnsavedWork = (state: DashboardState, instanceId?: string): boolean =>
  unfinishedForms(state, instanceId).length > 0 ||
  (instanceId === undefined ? [...state.drafts.keys()] : [instanceId]).some(id => isUnsaved(state, id))

/** Edits the selected account's settings; what took a while names the account that it was begun for. */
export function changeSettings(change: Change, instanceId = useDashboard.getState().selectedInstance): void {
  changeDraft(instanceId, ({ settings, saved }) => ({
    settings: { ...settings, ...(typeof change === 'function' ? change(settings) : change) },
    saved,
  }))
}

/** Puts another account's settings in the place of an account's edits; they wait to be saved like them. */
export function copySettings(source: InstanceSettings, instanceId: string): void {
  changeDraft(instanceId, ({ settings, saved }) => ({ settings: copyOver(settings, source), saved }))
}

/** The window speaks the language that the draft names, and the assistant answers in it once that is saved. */
export const setInterfaceLanguage = (code: string): void => changeSettings({ LANG: code })

/** An account's settings arrive; edits that were not saved yet stay on top of them. */
export function receiveSettings(record: InstanceSettings, instanceId: string): void {
  const earlier = useDashboard.getState().drafts.get(instanceId)
  if (earlier && isSameRecord(earlier.saved, record)) return
  const settings = earlier ? mergeEdits(earlier.saved, record, earlier.settings) : record
  setDraft(instanceId, { settings: settings.LANG ? settings : { ...settings, LANG: 'pt_br' }, saved: record })
}

/** Whether the selected account's edits are saved. */
export async function saveSettingsDraft(): Promise<boolean> {
  const { selectedInstance: instanceId, drafts } = useDashboard.getState()
  const draft = drafts.get(instanceId)
  if (!draft) return false
  const { settings } = draft
  setDraft(instanceId, { settings, saved: settings })
  const payload = { newSettings: settings, instanceId, base: draft.saved }
  const [{ success }] = await ask(channels.SAVE_SETTINGS, channels.SAVE_SETTINGS_REPLY, payload).catch(() => failure)
  if (success) {
    deleteUnusedFiles(draft.saved, settings, instanceId)
    tellOfSaving(instanceId)
  } else {
    changeDraft(instanceId, later => (later.saved === settings ? { ...later, saved: draft.saved } : later))
    toast.error(translate('settings.notSaved'))
  }
  return success
}

const failure = [{ success: false }] as const

/** Who has written something and saves believes that it counts now. */
function tellOfSaving(instanceId: string): void {
  const forms = unfinishedForms(useDashboard.getState(), instanceId)
  const screens = forms.map(({ label }) => translate(label)).join(', ')
  if (screens) toast.warning([translate('settings.saved'), translate('settings.unfinished', { screens })])
  else toast.success(translate('settings.saved'))
}

function setDraft(instanceId: string, draft: Draft): void {
  useDashboard.setState(({ drafts }) => ({ drafts: new Map(drafts).set(instanceId, draft) }))
}

function changeDraft(instanceId: string, change: (draft: Draft) => Draft): void {
  const draft = useDashboard.getState().drafts.get(instanceId)
  if (draft) setDraft(instanceId, change(draft))
}
