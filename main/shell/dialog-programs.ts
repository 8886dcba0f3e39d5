import type { FileDialog, MessageDialog } from '../../shared/dialogs.ts'

/** A program that shows dialogs: the arguments for each kind, made so that no text can become a command or markup. */
interface DialogProgram {
  command: string
  /** undefined where it cannot show the message as it is */
  message(dialog: MessageDialog): string[] | undefined
  file(dialog: FileDialog): string[]
  isCancelled(end: End): boolean
}

/** How a run ended; `code` is no number when it could not start or was killed. */
export interface End {
  code: unknown
  output: string
  errors: string
}

const textOf = ({ message, detail }: MessageDialog) => (detail ? `${message}\n\n${detail}` : message)
const pathOf = ({ folder, fileName = '' }: FileDialog) => `${folder}/${fileName}`

/** The button that is not the cancelling one; of a single button, that one. */
export const acceptId = ({ buttons, cancelId }: MessageDialog) => buttons.length - 1 - cancelId

const zenity: DialogProgram = {
  command: 'zenity',
  message(dialog) {
    const { type, title, buttons, defaultId, cancelId } = dialog
    // Even without markup, a backslash begins an escape.
    const text = textOf(dialog).replaceAll('\\', '\\\\')
    const args = ['--no-markup', `--title=${title}`, `--text=${text}`, `--ok-label=${buttons[acceptId(dialog)]}`]
    if (buttons.length === 1) return [`--${type}`, ...args]
    if (defaultId === cancelId) args.push('--default-cancel')
    return ['--question', ...args, `--cancel-label=${buttons[cancelId]}`]
  },
  file(dialog) {
    const filters = dialog.filters.map(({ name, extensions }) => `${name} | ${extensions.map(anyCase).join(' ')}`)
    return [
      '--file-selection',
      ...(dialog.kind === 'save' ? ['--save', '--confirm-overwrite'] : []),
      `--title=${dialog.title}`,
      `--filename=${pathOf(dialog)}`,
      ...filters.map(filter => `--file-filter=${filter}`),
    ]
  },
  isCancelled: ({ code, errors }) => code === 1 && !errors.includes('cannot open display'),
}

/** "*.[pP][eE][xX][aA]", because its patterns tell capital letters from small ones. */
const anyCase = (ending: string) =>
  ending === '*' ? '*' : `*.${ending.replace(/[a-z]/gi, letter => `[${letter.toLowerCase()}${letter.toUpperCase()}]`)}`

const kdialog: DialogProgram = {
  command: 'kdialog',
  message(dialog) {
    // With two buttons this program always proposes the accepting one.
    if (dialog.buttons.length > 1) return undefined
    const box = { info: 'msgbox', warning: 'sorry', error: 'error' }[dialog.type]
    return [`--title=${dialog.title}`, `--${box}`, asHtml(textOf(dialog))]
  },
  file(dialog) {
    const pattern = (ending: string) => (ending === '*' ? '*' : `*.${ending}`)
    const filters = dialog.filters.map(({ name, extensions }) => `${name} (${extensions.map(pattern).join(' ')})`)
    return [`--title=${dialog.title}`, `--get${dialog.kind}filename`, pathOf(dialog), filters.join('\n')]
  },
  isCancelled: ({ code }) => code === 1 || code === 2,
}

/** It takes a text that looks like HTML for HTML, so it gets HTML in which every character stands for itself. */
const asHtml = (text: string) =>
  `<qt>${text.replace(/[&<>\\]/g, character => `&#${character.charCodeAt(0)};`).replaceAll('\n', '<br>')}</qt>`

const osascript: DialogProgram = {
  command: 'osascript',
  message(dialog) {
    const icon = { info: 'note', warning: 'caution', error: 'stop' }[dialog.type]
    const cancel = dialog.buttons.length > 1 ? `cancel button ${dialog.cancelId + 1}` : ''
    const box = `display dialog (item 2 of argv) with title (item 1 of argv) with icon ${icon}`
    const buttons = `buttons (items 3 thru -1 of argv) default button ${dialog.defaultId + 1} ${cancel}`
    return [...appleScript(`${box} ${buttons}`), dialog.title, textOf(dialog), ...dialog.buttons]
  },
  file({ kind, title, folder, fileName = '' }) {
    // Files cannot be filtered by their ending here, only by types that the system knows.
    const chooser = kind === 'open' ? 'choose file' : 'choose file name default name (item 3 of argv)'
    const place = 'with prompt (item 1 of argv) default location (POSIX file (item 2 of argv) as alias)'
    return [...appleScript(`POSIX path of (${chooser} ${place})`), title, folder, fileName]
  },
  isCancelled: ({ errors }) => errors.includes('(-128)'),
}

const appleScript = (expression: string) => ['-e', `on run argv\ntell me to activate\n${expression}\nend run`]

/** The variable from which PowerShell takes the dialog: nothing there is read as code. */
export const DIALOG_VARIABLE = 'PEXARO_DIALOG'
const POWERSHELL_CANCELLED = 2

const powerShellScript = `
$ErrorActionPreference = 'Stop'
[Console]::OutputEncoding = [Text.Encoding]::UTF8
Add-Type -AssemblyName System.Windows.Forms
$dialog = $env:${DIALOG_VARIABLE} | ConvertFrom-Json
$front = New-Object System.Windows.Forms.Form -Property @{ TopMost = $true }
if ($dialog.kind -eq 'message') {
  $text = @($dialog.message, $dialog.detail | Where-Object { $_ }) -join ([Environment]::NewLine * 2)
  $icon = @{ info = 'Information'; warning = 'Warning'; error = 'Error' }[$dialog.type]
  [void][System.Windows.Forms.MessageBox]::Show($front, $text, $dialog.title, 'OK', $icon)
  exit 0
}
$filters = $dialog.filters | ForEach-Object { $_.name + '|' + (($_.extensions | ForEach-Object { '*.' + $_ }) -join ';') }
$chooser = New-Object "System.Windows.Forms.$($dialog.kind)FileDialog" -Property @{
  Title = $dialog.title
  InitialDirectory = $dialog.folder
  FileName = [string]$dialog.fileName
  Filter = $filters -join '|'
}
if ($chooser.ShowDialog($front) -ne 'OK') { exit ${POWERSHELL_CANCELLED} }
[Console]::Out.Write($chooser.FileName)
`
const powerShellArgs = [
  '-NoProfile',
  '-STA',
  '-EncodedCommand',
  Buffer.from(powerShellScript, 'utf16le').toString('base64'),
]

const powerShell: DialogProgram = {
  command: 'powershell.exe',
  // Message boxes have the system's own buttons here.
  message: ({ buttons }) => (buttons.length === 1 ? powerShellArgs : undefined),
  file: () => powerShellArgs,
  isCancelled: ({ code }) => code === POWERSHELL_CANCELLED,
}

const others: Partial<Record<NodeJS.Platform, DialogProgram[]>> = { win32: [powerShell], darwin: [osascript] }

/** What this system may have, in the order in which it is tried. */
export const dialogPrograms = others[process.platform] ?? [zenity, kdialog]
