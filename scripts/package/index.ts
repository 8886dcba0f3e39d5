import { mkdirSync, writeFileSync } from 'node:fs'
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

try {
  const wanted = systemsNamed(process.argv.slice(2))
  const settings = packageSettings()
  mkdirSync(packagesFolder, { recursive: true })
  for (const system of wanted) await makePackage(system, settings)
  console.log(`The packages are in ${packagesFolder}.`)
} catch (error) {
  console.error(error instanceof Error ? error.message : error)
  process.exitCode = 1
}
