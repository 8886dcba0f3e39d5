import { channels } from '../../shared/channels.ts'
import { accountName, FIRST_INSTANCE, isInstanceName } from '../../shared/instances.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { translate, translateTold } from '../i18n/index.ts'
import { ask, send } from '../shell.ts'
import { refuse, toast } from '../ui/toast.ts'
import { copySettings } from './drafts.ts'
import { closeDialog, useDashboard } from './store.ts'

/** Whether an account may be renamed and deleted: the first one always stays. */
export const isRemovable = (instanceId: string): boolean => instanceId !== FIRST_INSTANCE

/** Shows an account; one that does not exist yet comes into being by it. */
export function selectInstance(instanceId: string): void {
  useDashboard.setState({ selectedInstance: instanceId, settingsMissing: false })
  toast.close(FILES_STAYED)
  send(channels.SET_INSTANCE_ID, instanceId)
}

export function chooseInstance(instanceId: string): void {
  selectInstance(instanceId)
  closeDialog()
  toast.success(translate('accounts.selected', { account: accountName(instanceId) }))
}

/** Whether the name could be used. */
export function addInstance(typed: string): boolean {
  const name = typed.trim()
  if (!name || !isUsable(name)) return false
  // On most computers names that differ in their capitals only mean the same folder.
  const existing = useDashboard.getState().instances.find(id => id.toLowerCase() === name.toLowerCase())
  selectInstance(existing ?? name)
  closeDialog()
  return true
}

/** Whether the account has its new name. */
export async function renameInstance(instanceId: string, typed: string): Promise<boolean> {
  const name = typed.trim()
  if (!name || !isUsable(name)) return false
  if (useDashboard.getState().instances.includes(name)) return refuse(translate('accounts.nameTaken'))
  const names = { oldInstanceName: instanceId, newInstanceName: name }
  const [{ success, error }] = await ask(channels.RENAME_INSTANCE, channels.RENAME_INSTANCE_REPLY, names)
  if (!success) return refuse(translate('accounts.notRenamed', { error: translateTold(error ?? '') }))
  toast.success(translate('accounts.renamed', { account: name }))
  leave(instanceId, name)
  if (useDashboard.getState().selectedInstance === instanceId) selectInstance(name)
  send(channels.GET_INSTANCE_LIST)
  return true
}

export async function deleteInstance(instanceId: string): Promise<void> {
  const [{ success, error }] = await ask(channels.DELETE_INSTANCE, channels.DELETE_INSTANCE_REPLY, instanceId)
  if (!success)
    return toast.error(translate('accounts.notDeleted', { account: instanceId, error: translateTold(error ?? '') }))
  const news = [translate('accounts.deleted', { account: instanceId })]
  leave(instanceId)
  if (useDashboard.getState().selectedInstance === instanceId) {
    selectInstance(FIRST_INSTANCE)
    news.push(translate('accounts.movedToFirst'))
  }
  toast.success(news)
  send(channels.GET_INSTANCE_LIST)
}

/** Puts another account's settings into the selected account's draft, where they wait to be saved. */
export async function copySettingsFrom(sourceId: string): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  closeDialog()
  const [record] = await ask(channels.COPY_SETTINGS, channels.COPY_SETTINGS_REPLY, sourceId)
  if (!record) return toast.error(translate('accounts.notCopied', { account: accountName(sourceId) }))
  copySettings(record, selectedInstance)
  const done = translate('accounts.copied')
  if (namesFiles(record)) toast.success([done, translate('settings.filesStayed')], { id: FILES_STAYED, stays: true })
  else toast.success(done)
}

/** The notice speaks of "this account": it goes when another one is on display. */
const FILES_STAYED = 'files-stayed'

const namesFiles = ({ LISTA_DE_ARQUIVOS_COMPLETA: lists, TABEL_FOLLOW_UP: steps }: InstanceSettings): boolean =>
  lists.some(({ arquivos }) => arquivos.length > 0) || steps.some(({ midia }) => midia)

/** Shows an account that was restored: the settings that the window knew of it no longer hold. */
export function showRestored(instanceId: string): void {
  useDashboard.setState(({ drafts }) => ({ drafts: without(drafts, instanceId) }))
  selectInstance(instanceId)
}

/** An account is a folder, and Windows takes none of these in a folder's name. */
const refusedByWindows = /[:*?"<>|]/

function isUsable(name: string): boolean {
  if (!isInstanceName(name) || refusedByWindows.test(name)) return refuse(translate('accounts.nameRefused'))
  // The first account goes by a name that is not its id.
  const isFirst = accountName(FIRST_INSTANCE).localeCompare(name, 'pt', { sensitivity: 'base' }) === 0
  return isFirst ? refuse(translate('accounts.nameTaken')) : true
}

/** Nobody goes by that name any more; unsaved work goes on under the account's new one, if it has one. */
function leave(instanceId: string, name?: string): void {
  useDashboard.setState(state => {
    const draft = state.drafts.get(instanceId)
    const drafts = without(state.drafts, instanceId)
    if (draft && name) drafts.set(name, draft)
    const forms = state.forms.flatMap(form => {
      if (form.instanceId !== instanceId) return form
      return name ? { ...form, instanceId: name } : []
    })
    return { drafts, connections: without(state.connections, instanceId), forms }
  })
}

const without = <T>(accounts: ReadonlyMap<string, T>, instanceId: string): Map<string, T> =>
  new Map([...accounts].filter(([id]) => id !== instanceId))
