// Brings a fresh clone to where the application can run. Plain JavaScript without packages, because it runs
// on whatever Node.js the machine has, before anything is installed.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, unlinkSync, writeFileSync } from 'node:fs'
// On Windows `rmSync` of some versions deletes nothing in a path with accents.
import { rename, rm } from 'node:fs/promises'
import { uptime } from 'node:os'
import { delimiter, dirname, join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')
const programs = join(root, 'node_modules', '.bin')
const windows = process.platform === 'win32'

/** How programs are run: in the project's folder, with its own programs first on the path. */
function surroundings() {
  const pathName = Object.keys(process.env).find(name => name.toUpperCase() === 'PATH') ?? 'PATH'
  const folders = (process.env[pathName] ?? '').split(delimiter).filter(folder => folder !== programs)
  const env = {
    ...process.env,
    [pathName]: [programs, ...folders].join(delimiter),
    NODE_COMPILE_CACHE: join(root, 'node_modules', '.cache', 'node'),
    // Behind many virus scanners npm fetches nothing without the certificates that only Windows knows.
    ...(windows && { NODE_USE_SYSTEM_CA: '1' }),
  }
  return { cwd: root, stdio: 'inherit', shell: windows, env }
}

/** On Windows the programs are scripts of the shell, which takes one line. */
const begin = (command, args, detached = false) =>
  windows
    ? spawn([command, ...args.map(argument => `"${argument}"`)].join(' '), surroundings())
    : spawn(command, args, { ...surroundings(), detached })

/** Runs a command to its end. It gets this script's signals, and when it fails this script ends too. */
export function run(command, args) {
  const program = begin(command, args)
  return endOf(program, signal => program.kill(signal))
}

async function endOf(program, passOn) {
  const release = takeSignals(passOn)
  program.on('error', error => console.error(error.message))
  const code = await new Promise(resolve => program.on('close', resolve))
  if (code !== 0) process.exit(code ?? 1)
  release()
}

function takeSignals(passOn) {
  const watch = watchParent(() => passOn('SIGTERM'))
  const hasTerminal = process.stdout.isTTY || process.stderr.isTTY
  const handlers = {
    SIGINT: passOn,
    SIGTERM: passOn,
    // Without a terminal, as under `nohup`, the end of the connection ends npm and nothing else.
    SIGHUP: hasTerminal ? passOn : () => clearInterval(watch),
  }
  for (const signal in handlers) process.on(signal, handlers[signal])
  return () => {
    clearInterval(watch)
    for (const signal in handlers) process.off(signal, handlers[signal])
  }
}

/** The shell between npm and this script ends on a signal without passing it on. */
function watchParent(onEnd) {
  if (!process.env.npm_lifecycle_event) return undefined
  const parent = process.ppid
  let hasEnded = false
  const watch = setInterval(() => {
    if (hasEnded) {
      clearInterval(watch)
      onEnd()
    }
    // Told a round later, when a signal that came to both has been heard.
    hasEnded = process.ppid !== parent
  }, 250)
  return watch
}

/** Holds the numbers of the processes that prepare the application at this moment; a negative one means a group. */
const claim = join(root, 'dist', 'preparing')

/**
 * Does what is not done yet, one start at a time: two would delete each other's files, and so would one with what an
 * interrupted one has left running.
 */
async function inTurn(isDone, work) {
  if (isDone()) return
  mkdirSync(dirname(claim), { recursive: true })
  for (let round = 0; !takeTurn(); round++) {
    if (round === 1) console.log('Another start is preparing the application. Waiting for it…')
    await delay(250)
  }
  if (!isDone()) await work()
  unlinkSync(claim)
}

function takeTurn() {
  try {
    writeFileSync(claim, `${process.pid}`, { flag: 'wx' })
    return true
  } catch (error) {
    if (error.code !== 'EEXIST') throw error
  }
  removeLeftClaim()
  return false
}

/** Removes the claim of a start that has ended without giving it back. */
function removeLeftClaim() {
  try {
    const isOlderThanThisSession = statSync(claim).mtimeMs < Date.now() - uptime() * 1000
    const isHeld = readFileSync(claim, 'utf8').split(' ').map(Number).some(isRunning)
    if (isOlderThanThisSession || !isHeld) unlinkSync(claim)
  } catch {
    // Given back at this moment: somebody else may be taking it.
  }
}

function isRunning(number) {
  try {
    return process.kill(number, 0)
  } catch (error) {
    return error.code === 'EPERM'
  }
}

/** Runs a command that keeps the turn until all that it has started has ended. */
function runInTurn(command, args) {
  const program = begin(command, args, true)
  if (program.pid) writeFileSync(claim, `${process.pid} ${windows ? program.pid : -program.pid}`)
  return endOf(program, () => endWithAll(program.pid))
}

/** Asked to end, npm goes on for a while, so it isn't asked: what it leaves half done is done anew anyway. */
function endWithAll(pid) {
  if (windows) spawnSync('taskkill', ['/t', '/f', '/pid', `${pid}`])
  else process.kill(-pid, 'SIGKILL')
}

/** Programs for other systems are not missing here. */
const isNeeded = ({ optional, os, cpu, libc = ['glibc'] }) =>
  !optional || Boolean(os?.includes(process.platform) && cpu?.includes(process.arch) && libc.includes('glibc'))

function packagesAreInstalled() {
  const packagesOf = file => JSON.parse(readFileSync(join(root, file), 'utf8')).packages
  let found
  try {
    found = packagesOf('node_modules/.package-lock.json')
  } catch {
    return false
  }
  return (
    existsSync(join(programs, 'node')) &&
    Object.entries(packagesOf('package-lock.json')).every(
      ([path, entry]) => path === '' || !isNeeded(entry) || found[path]?.version === entry.version,
    )
  )
}

function newest(path) {
  const entry = statSync(path)
  if (!entry.isDirectory()) return entry.mtimeMs
  return Math.max(entry.mtimeMs, ...readdirSync(path).map(name => newest(join(path, name))))
}

function pageIsBuilt(output, sources) {
  const page = join(root, output, 'index.html')
  return existsSync(page) && sources.every(source => newest(join(root, source)) <= statSync(page).mtimeMs)
}

/** With any other version npm leaves out, without a word, programs that the page is built with. */
function canInstall() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  return major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)
}

export const installPackages = () =>
  inTurn(packagesAreInstalled, () => {
    if (!canInstall()) {
      console.error(`Pexaro cannot be installed with Node.js ${process.versions.node}: get a newer one at nodejs.org.`)
      process.exit(1)
    }
    console.log('Installing the packages (once)…')
    return runInTurn('npm', ['ci', '--include=dev', '--loglevel=error', '--no-audit', '--no-fund'])
  })

export const buildPage = (output = 'dist/window', source = 'window') =>
  inTurn(
    () => pageIsBuilt(output, [source, 'window', 'shared', 'package.json', 'package-lock.json']),
    async () => {
      console.log(`Building the page (${source})…`)
      // Built aside: a running copy of the application may be using the page.
      const folder = join(root, output)
      const fresh = `${folder}-new`
      await runInTurn('vite', ['build', source, '--outDir', fresh, '--emptyOutDir', '--bypass-lock', '--logLevel=warn'])
      await rm(folder, { recursive: true, force: true })
      await rename(fresh, folder)
    },
  )
