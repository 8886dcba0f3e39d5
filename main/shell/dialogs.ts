import { existsSync } from 'node:fs'
import { basename, dirname, resolve } from 'node:path'
import type {
  Dialog,
  DialogAnswer,
  DialogRequest,
  FileFilter,
  InputDialog,
  MessageDialog,
} from '../../shared/dialogs.ts'
import { homeFolder } from '../storage/index.ts'
import { isPageOpen, onCall, onMessage, onPageClosed, onPageOpened, sendIPCToFrontend } from './channels.ts'
import { placeAt } from './places.ts'
import { askSystem } from './system-dialogs.ts'

type MessageBox = Omit<MessageDialog, 'kind' | 'defaultId' | 'cancelId'> & { defaultId?: number; cancelId?: number }

export async function showErrorBox(title: string, text: string): Promise<void> {
  const box = messageDialog({ type: 'error', title, message: text, buttons: ['OK'] })
  if ((await askSystem(box)) !== undefined) return
  if (isPageOpen()) await askInWindow(box)
  else console.error(`❌ ${title}: ${text}`)
}

/** Resolves to the number of the chosen button. */
export async function showMessageBox(box: MessageBox): Promise<number> {
  return (await ask(messageDialog(box))) as number
}

/** Enter and Escape choose the first button, unless the box says otherwise. */
const messageDialog = (box: MessageBox): MessageDialog => ({ kind: 'message', defaultId: 0, cancelId: 0, ...box })

interface FileQuestion {
  title: string
  filters: FileFilter[]
}

/** Resolves to the path of the chosen file, or to undefined. */
export function showOpenDialog({ title, filters }: FileQuestion): Promise<string | undefined> {
  return chosenPath({ kind: 'open', title, folder: homeFolder(), filters })
}

/** `defaultPath` is the proposed file: its name alone, or with the folder that the dialog opens in. */
export function showSaveDialog({ title, filters, defaultPath }: FileQuestion & { defaultPath: string }) {
  const folder = resolve(homeFolder(), dirname(defaultPath))
  return chosenPath({
    kind: 'save',
    title,
    folder: existsSync(folder) ? folder : homeFolder(),
    fileName: basename(defaultPath),
    filters,
  })
}

/** Asks for one value and resolves to it as it was typed, or to null. */
export async function showInputDialog({
  title = 'Entrada de dados',
  label = 'Digite um valor:',
  placeholder = '',
  inputType = 'text',
  width = 450,
  height = 300,
}: Partial<Omit<InputDialog, 'kind'>> = {}): Promise<string | null> {
  return (await askInWindow({ kind: 'input', title, label, placeholder, inputType, width, height })) as string | null
}

async function chosenPath(dialog: Dialog): Promise<string | undefined> {
  return ((await ask(dialog)) as string | null) || undefined
}

async function ask(dialog: Dialog): Promise<DialogAnswer> {
  const answer = await askSystem(dialog)
  return answer === undefined ? askInWindow(dialog) : answer
}

interface PendingDialog {
  request: DialogRequest
  settle(answer: DialogAnswer): void
}

const pendingDialogs = new Map<number, PendingDialog>()
let lastId = 0

/** Every open page shows the dialog, and every page that opens before one has answered; it goes with the last page. */
function askInWindow(dialog: Dialog | InputDialog): Promise<DialogAnswer> {
  return new Promise(settle => {
    const request = { ...dialog, id: ++lastId }
    pendingDialogs.set(request.id, { request, settle })
    sendIPCToFrontend('show-dialog', request)
  })
}

export function dialogChannels(): void {
  onPageOpened(page => {
    for (const { request } of pendingDialogs.values()) page.send('show-dialog', request)
  })
  onPageClosed(() => {
    if (!isPageOpen()) for (const { request } of pendingDialogs.values()) settle(request, cancellationOf(request))
  })
  onMessage('dialog-answer', (_page, id, answer) => {
    const request = pendingDialogs.get(id)?.request
    if (request && isAnswerTo(request, answer)) settle(request, answer)
  })
  onCall('look-at-path', (_page, id, folder, name) => {
    const request = pendingDialogs.get(id)?.request
    if (!request || !('filters' in request)) throw new Error('Nenhum diálogo de arquivo está aberto.')
    return placeAt(resolve(request.folder, folder, name), request.filters)
  })
}

function settle({ id }: DialogRequest, answer: DialogAnswer): void {
  pendingDialogs.get(id)!.settle(answer)
  pendingDialogs.delete(id)
  sendIPCToFrontend('close-dialog', id)
}

const cancellationOf = (request: DialogRequest): DialogAnswer => (request.kind === 'message' ? request.cancelId : null)

function isAnswerTo(request: DialogRequest, answer: DialogAnswer): boolean {
  if (request.kind === 'message') return typeof answer === 'number' && answer in request.buttons
  return typeof answer !== 'number'
}
