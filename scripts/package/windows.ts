import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { applicationFolder } from '../../main/config.ts'
import { version } from './systems.ts'

const icon = join(applicationFolder, 'icons', 'win', 'pexaro.ico')

/** The program that people click on. */
export const makeWindowsStarter = (folder: string) => makensis('starter.nsi', { OUTPUT: join(folder, 'Pexaro.exe') })

/** What a folder holds as a program that installs it. */
export const makeInstaller = (folder: string, path: string) =>
  makensis('installer.nsi', { OUTPUT: path, SOURCE: folder })

function makensis(script: string, values: Record<string, string>): void {
  const definitions = Object.entries({ ...values, ICON: icon, VERSION: version }).map(
    ([name, value]) => `-D${name}=${value}`,
  )
  const args = [
    '-V2',
    '-WX',
    '-INPUTCHARSET',
    'UTF8',
    ...definitions,
    join(import.meta.dirname, 'files', 'win32', script),
  ]
  const { error, status } = spawnSync('makensis', args, { stdio: 'inherit' })
  if (error) throw new Error('Packages for Windows need makensis, which is in the package "nsis" of Debian and Ubuntu.')
  if (status !== 0) throw new Error(`makensis failed at ${script}`)
}
