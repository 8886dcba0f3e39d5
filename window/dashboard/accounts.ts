import { channels } from '../../shared/channels.ts'
import { isInstanceName } from '../../shared/instances.ts'
import { ask, send } from '../shell.ts'
import { toast } from '../ui/toast.ts'
import { replaceSettings } from './drafts.ts'
import { closeDialog, useDashboard } from './store.ts'

const FIRST_INSTANCE = 'default'

/** The name that an account goes by in the window. */
export const accountName = (instanceId: string): string => (instanceId === FIRST_INSTANCE ? 'Padrão' : instanceId)

/** Whether an account may be renamed and deleted: the first one always stays. */
export const isRemovable = (instanceId: string): boolean => instanceId !== FIRST_INSTANCE

/** Shows an account; one that does not exist yet comes into being by it. */
export function selectInstance(instanceId: string): void {
  useDashboard.setState({ selectedInstance: instanceId, settingsMissing: false })
  send(channels.SET_INSTANCE_ID, instanceId)
}

export function chooseInstance(instanceId: string): void {
  selectInstance(instanceId)
  closeDialog()
  toast.success(`Conta ${instanceId} selecionada!`)
}

/** Whether the name could be used. */
export function addInstance(typed: string): boolean {
  const name = typed.trim()
  if (!name || !isUsable(name)) return false
  selectInstance(name)
  closeDialog()
  return true
}

/** Whether the account has its new name. */
export async function renameInstance(instanceId: string, typed: string): Promise<boolean> {
  const name = typed.trim()
  if (!name || !isUsable(name)) return false
  if (useDashboard.getState().instances.includes(name)) {
    toast.error('Já existe uma instância com esse nome!')
    return false
  }
  const names = { oldInstanceName: instanceId, newInstanceName: name }
  const [{ success, error }] = await ask(channels.RENAME_INSTANCE, channels.RENAME_INSTANCE_REPLY, names)
  if (!success) {
    toast.error(`Erro ao renomear a instância: ${error}`)
    return false
  }
  toast.success(`Instância renomeada para ${name} com sucesso!`)
  leave(instanceId, name)
  if (useDashboard.getState().selectedInstance === instanceId) selectInstance(name)
  send(channels.GET_INSTANCE_LIST)
  return true
}

export async function deleteInstance(instanceId: string): Promise<void> {
  const [{ success, error }] = await ask(channels.DELETE_INSTANCE, channels.DELETE_INSTANCE_REPLY, instanceId)
  if (!success) return toast.error(`Erro ao deletar a instância ${instanceId}: ${error}`)
  toast.success(`Instância ${instanceId} deletada com sucesso!`)
  leave(instanceId)
  if (useDashboard.getState().selectedInstance === instanceId) {
    selectInstance(FIRST_INSTANCE)
    toast.info('Você foi movido para a instância padrão.')
  }
  send(channels.GET_INSTANCE_LIST)
}

/** Puts another account's settings into the selected account's draft, where they wait to be saved. */
export async function copySettingsFrom(sourceId: string): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  closeDialog()
  const [record] = await ask(channels.COPY_SETTINGS, channels.COPY_SETTINGS_REPLY, sourceId)
  if (!record) return toast.error(`As configurações da conta ${accountName(sourceId)} não puderam ser lidas.`)
  replaceSettings(record, selectedInstance)
  toast.success('Configurações copiadas com sucesso!')
}

/** After a restore: what the window knew of the account no longer holds. */
export function forgetInstance(instanceId: string): void {
  leave(instanceId)
  selectInstance(FIRST_INSTANCE)
}

function isUsable(name: string): boolean {
  const usable = isInstanceName(name)
  if (!usable) toast.error('Este nome não pode ser usado. Escolha outro, sem barras.')
  return usable
}

/** The main process has ended the account's connection; unsaved edits go on under its new name, if it has one. */
function leave(instanceId: string, name?: string): void {
  useDashboard.setState(state => {
    const drafts = new Map(state.drafts)
    const connections = new Map(state.connections)
    const draft = drafts.get(instanceId)
    drafts.delete(instanceId)
    connections.delete(instanceId)
    if (draft && name) drafts.set(name, draft)
    return { drafts, connections }
  })
}
