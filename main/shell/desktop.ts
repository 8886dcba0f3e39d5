import { mkdir, realpath, rm, writeFile } from 'node:fs/promises'
import { delimiter, join } from 'node:path'
import { applicationFolder } from '../config.ts'
import { applicationFolderPath, getAuthDir } from '../storage/index.ts'
import { hasScreen } from './browser-program.ts'
import { ownersLanguage } from './owners-language.ts'
import { onQuit } from './quit.ts'

const APPLICATION = 'Pexaro'
const windows = process.platform === 'win32'
const PAGE_FAILURE = 'A página não pôde ser aberta'

export function notify({ title, message }: { title: string; message: string }): Promise<void> {
  return onDesktop('O aviso não pôde ser mostrado', async () => {
    const { notify } = await import('node-notifier')
    const say = await ownersLanguage()
    const icon = join(applicationFolder, 'icons', 'pexaro.png')
    await new Promise<void>((resolve, reject) =>
      notify({ title: say(title), message: say(message), icon, sound: true, wait: false, appID: APPLICATION }, error =>
        error ? reject(error) : resolve(),
      ),
    )
  })
}

/** Opens a page of the web in the person's own browser. */
export function openExternal(address: string): Promise<void> {
  return onDesktop(PAGE_FAILURE, async () => {
    const url = new URL(address)
    if (!/^https?:$/.test(url.protocol)) throw new Error(`só endereços http e https são abertos, não "${url.protocol}"`)
    await openInBrowser(url.href)
  })
}

/**
 * Opens a page whose address stays out of the command line, which every user of the computer can read. Without a screen
 * the terminal says where the page is.
 */
export function openPrivately(address: string): Promise<void> {
  return onDesktop(PAGE_FAILURE, async () => {
    if (!hasScreen()) return void process.stdout.write(`Pexaro: ${address}\n`)
    // The file lies beside the owner's: some browsers are kept from hidden folders.
    const file = join(getAuthDir('default'), 'janela.html')
    onQuit(() => rm(file, { force: true }))
    await writeFile(file, `<!doctype html><meta http-equiv="refresh" content="0; url=${address}">`, { mode: 0o600 })
    await openInBrowser(file)
  })
}

async function openInBrowser(place: string): Promise<void> {
  const { default: open } = await import('open')
  const opener = await open(place)
  opener.once('exit', code => {
    if (code) console.error(`❌ ${PAGE_FAILURE}: nenhum navegador foi encontrado`)
  })
}

export function writeClipboard(text: string): Promise<void> {
  return onDesktop('O texto não pôde ser copiado', async () => {
    const { default: clipboard } = await import('clipboardy')
    await clipboard.write(text)
  })
}

const mainModule = join(applicationFolder, 'main', 'main.ts')
/** The script of `npm start`, which also fetches the packages that a newer state of the source needs. */
const startScript = join(applicationFolder, 'scripts', 'start.js')

/** A package is started by its own program, which finds the newest version. */
function startCommand(quote: (path: string) => string): string {
  const { PEXARO_STARTER } = process.env
  return PEXARO_STARTER ? quote(PEXARO_STARTER) : `node ${quote(startScript)}`
}

/** Has the system start the application when its user logs in. */
export function startWithSystem(): Promise<void> {
  return onDesktop('O início junto com o sistema não pôde ser ativado', async () => {
    // A demo or a test, which runs the application inside it, does not start with the system. The path that was typed
    // may have other capitals than the file's.
    if ((await realpath(process.argv[1]!)) !== (await realpath(mainModule))) return
    // macOS runs what is opened among the downloads from a path that is gone after a restart.
    if (process.env.PEXARO_STARTER?.includes('/AppTranslocation/')) return
    const { default: AutoLaunch } = await import('auto-launch')
    const entry = new AutoLaunch({ name: APPLICATION, path: await launcher(), mac: { useLaunchAgent: true } })
    // On Windows the entry names the program itself, whose folder may have moved: it is written anew, and stays off
    // where the owner has switched it off.
    if (windows || !(await entry.isEnabled())) await entry.enable()
  })
}

/** The program that the system's entry names. On Windows the owner reads there what the program calls itself. */
async function launcher(): Promise<string> {
  const { PEXARO_STARTER } = process.env
  return windows && PEXARO_STARTER ? PEXARO_STARTER : writeLauncher()
}

/**
 * The system's entry can name only a program, without arguments: a small one in the user's folder. Every start
 * writes it anew, so the entry stays right when the application's folder moves.
 */
async function writeLauncher(): Promise<string> {
  const folder = applicationFolderPath()
  await mkdir(folder, { recursive: true, mode: 0o700 })
  const launcher = join(folder, windows ? `${APPLICATION}.wsf` : APPLICATION)
  await writeFile(launcher, windows ? windowsLauncher() : shellLauncher(), { mode: 0o700 })
  // The entry puts quotes around the whole.
  return windows ? `${process.env.SystemRoot}\\System32\\wscript.exe" "${launcher}` : launcher
}

/**
 * Where the launchers find Node.js and npm, which the system's own path may lack. The application's Node.js comes last,
 * because Windows lets no update replace a program that runs.
 */
function programFolders(): string {
  const own = join(applicationFolder, 'node_modules', '.bin')
  const others = (process.env.PATH ?? '').split(delimiter).filter(folder => folder !== own)
  return [...others, own].join(delimiter)
}

function shellLauncher(): string {
  const quote = (text: string) => `'${text.replaceAll("'", `'\\''`)}'`
  return `#!/bin/sh\nexport PATH=${quote(programFolders())}\nexec ${startCommand(quote)}\n`
}

/** Starts without the black window that a console program gets otherwise. */
function windowsLauncher(): string {
  const quote = (text: string) =>
    JSON.stringify(text).replace(/[^ -~]/g, letter => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`)
  const script = `
    var shell = new ActiveXObject("WScript.Shell")
    shell.Environment("Process").Item("PATH") = ${quote(programFolders())}
    shell.Run(${quote(startCommand(path => `"${path}"`))}, 0)`
  return `<job><script language="JScript">${script}\n</script></job>\n`
}

/** A desktop may lack any of these; the application does without and says so in one line. */
async function onDesktop(failure: string, use: () => Promise<void>): Promise<void> {
  try {
    await use()
  } catch (error) {
    console.error(`❌ ${failure}: ${error instanceof Error ? error.message : error}`)
  }
}
