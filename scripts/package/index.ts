import { spawnSync } from 'node:child_process'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { applicationFolder } from '../../main/config.ts'
import { archive } from './archive.ts'
import { release } from './release.ts'
import { type PackageSettings, packageSettings } from './settings.ts'
import { stage, stagedFolder } from './stage.ts'
import { type SystemName, systems, systemsNamed, version } from './systems.ts'
import { makeInstaller } from './windows.ts'

const packagesFolder = join(applicationFolder, 'dist', 'packages')

/** Writes what people download for a system, and what tells installed packages of it. */
async function makePackage(system: SystemName, { privateKey, ...settings }: PackageSettings): Promise<void> {
  console.log(`Packing for ${system}…`)
  const folder = stage(system, settings)
  const path = join(packagesFolder, `Pexaro-${version}-${systems[system].label}`)
  await archive(stagedFolder(system), `${path}.zip`)
  if (system === 'win32-x64') makeInstaller(folder, `${path}.exe`)
  if (!privateKey) return
  const entry = await release(`${path}.zip`, system, privateKey)
  writeFileSync(join(packagesFolder, `${system}.json`), JSON.stringify(entry))
}

/** What is signed here, every installed Pexaro installs by itself. */
function test(): void {
  console.log('Testing what is to be signed…')
  const { status } = spawnSync(process.execPath, ['scripts/test.js'], { cwd: applicationFolder, stdio: 'inherit' })
  if (status !== 0) throw new Error('Nothing was signed or packed: not all tests pass.')
}

try {
  const wanted = systemsNamed(process.argv.slice(2))
  const settings = packageSettings()
  if (settings.privateKey) test()
  // It holds one version, ready to be copied to where people get it.
  rmSync(packagesFolder, { recursive: true, force: true })
  mkdirSync(packagesFolder, { recursive: true })
  for (const system of wanted) await makePackage(system, settings)
  console.log(`The packages are in ${packagesFolder}.`)
} catch (error) {
  console.error(error instanceof Error ? error.message : error)
  process.exitCode = 1
}
