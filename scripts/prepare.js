// Brings a fresh clone to where the application can run. Plain JavaScript without packages, because it runs
// on whatever Node.js the machine has, before anything is installed.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')
const programs = join(root, 'node_modules', '.bin')
const windows = process.platform === 'win32'

/** In the project's folder, with its own programs first on the path, and what Node.js compiled before at hand. */
function surroundings() {
  const pathName = Object.keys(process.env).find(name => name.toUpperCase() === 'PATH') ?? 'PATH'
  const env = {
    ...process.env,
    [pathName]: `${programs}${windows ? ';' : ':'}${process.env[pathName]}`,
    NODE_COMPILE_CACHE: join(root, 'node_modules', '.cache', 'node'),
  }
  return { cwd: root, stdio: 'inherit', shell: windows, env }
}

/** On Windows the programs are scripts of the shell, which takes one line. */
const begin = (start, command, args) =>
  windows
    ? start([command, ...args.map(argument => `"${argument}"`)].join(' '), surroundings())
    : start(command, args, surroundings())

/** Runs a command to its end; a failure ends this script too. */
export function run(command, args) {
  const { status, error } = begin(spawnSync, command, args)
  if (error) console.error(error.message)
  if (status !== 0) process.exit(status ?? 1)
}

/** Hands over to a program that runs on: it gets this script's signals, and its end is this script's end. */
export function become(command, args) {
  const program = begin(spawn, command, args)
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => program.kill(signal))
  program.on('exit', code => process.exit(code ?? 1))
  if (process.env.npm_lifecycle_event) whenParentEnds(() => program.kill())
}

/** The shell between npm and this script ends on a signal without passing it on. */
function whenParentEnds(act) {
  const parent = process.ppid
  const watch = setInterval(() => {
    if (process.ppid === parent) return
    clearInterval(watch)
    act()
  }, 250)
}

function packagesAreInstalled() {
  const record = join(root, 'node_modules', '.package-lock.json')
  if (!existsSync(record) || !existsSync(join(programs, 'node'))) return false
  const packagesOf = file => JSON.parse(readFileSync(file, 'utf8')).packages
  const found = packagesOf(record)
  return Object.entries(packagesOf(join(root, 'package-lock.json'))).every(
    ([path, { version, optional }]) => path === '' || optional || found[path]?.version === version,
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

export function installPackages() {
  if (packagesAreInstalled()) return
  console.log('Installing the packages (once)…')
  run('npm', ['ci', '--include=dev', '--loglevel=error', '--no-audit', '--no-fund'])
}

export function buildPage(output = 'dist/window', source = 'window') {
  if (pageIsBuilt(output, [source, 'window', 'shared', 'package-lock.json'])) return
  console.log(`Building the page (${source})…`)
  // Built aside: another start may be using or building the page at this moment.
  const folder = join(root, output)
  const fresh = `${folder}-${process.pid}`
  run('vite', ['build', source, '--outDir', fresh, '--bypass-lock', '--logLevel=warn'])
  rmSync(folder, { recursive: true, force: true })
  renameSync(fresh, folder)
}
