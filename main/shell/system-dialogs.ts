import { execFile } from 'node:child_process'
import type { Dialog, DialogAnswer } from '../../shared/dialogs.ts'
import { hasScreen } from './browser-program.ts'
import { acceptId, DIALOG_VARIABLE, dialogPrograms, type End } from './dialog-programs.ts'
import { ownersLanguage } from './owners-language.ts'
import { onQuit } from './quit.ts'

/** Asks with the system's own dialog; undefined where the system has none that shows this one as it is. */
export async function askSystem(dialog: Dialog): Promise<DialogAnswer | undefined> {
  if (!hasScreen()) return undefined
  const shown = await inOwnersLanguage(dialog)
  for (const program of dialogPrograms) {
    const args = shown.kind === 'message' ? program.message(shown) : program.file(shown)
    const end = args && (await run(program.command, args, shown))
    if (end && program.isCancelled(end)) return dialog.kind === 'message' ? dialog.cancelId : null
    if (end?.code === 0) return dialog.kind === 'message' ? acceptId(dialog) : end.output.replace(/\r?\n$/, '')
  }
}

async function inOwnersLanguage(dialog: Dialog): Promise<Dialog> {
  const say = await ownersLanguage()
  const title = say(dialog.title)
  if (dialog.kind !== 'message') {
    return { ...dialog, title, filters: dialog.filters.map(({ name, ...others }) => ({ name: say(name), ...others })) }
  }
  const buttons = dialog.buttons.map(say) as typeof dialog.buttons
  return { ...dialog, title, message: say(dialog.message), detail: dialog.detail && say(dialog.detail), buttons }
}

/** A dialog whose application has ended would ask for nothing. */
const ending = new AbortController()
onQuit(() => ending.abort())

function run(command: string, args: string[], dialog: Dialog): Promise<End> {
  const env = { ...process.env, [DIALOG_VARIABLE]: JSON.stringify(dialog) }
  return new Promise(resolve => {
    execFile(command, args, { env, signal: ending.signal }, (error, output, errors) =>
      resolve({ code: error ? error.code : 0, output, errors }),
    )
  })
}
