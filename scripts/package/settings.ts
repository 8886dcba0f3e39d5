import { createPrivateKey, type KeyObject } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'
import { config, configFaults, faultsIn } from '../../main/config.ts'
import { publicKeyOf } from './release.ts'
import type { Settings } from './stage.ts'

export interface PackageSettings extends Settings {
  /** Signs what installed packages are to trust. */
  privateKey?: KeyObject
}

/** What `npm run package` has been told. */
export function packageSettings(): PackageSettings {
  if (configFaults.length > 0) throw new Error(configFaults.join('\n'))
  return { ...updateSettings(), environment: installationSettings() }
}

function updateSettings(): PackageSettings {
  const { PEXARO_UPDATE_URL: feed, PEXARO_UPDATE_KEY: keyFile } = config
  if (!feed !== !keyFile) throw new Error('Updates need both PEXARO_UPDATE_URL and PEXARO_UPDATE_KEY.')
  if (!feed) {
    console.log('Without PEXARO_UPDATE_URL and PEXARO_UPDATE_KEY these packages never update themselves.')
    return {}
  }
  // The system's own message would show the key of somebody who has put it here in place of its file.
  if (!existsSync(keyFile)) throw new Error('PEXARO_UPDATE_KEY has to be the path of a file.')
  const privateKey = createPrivateKey(readFileSync(keyFile))
  if (privateKey.asymmetricKeyType !== 'ed25519') throw new Error(`${keyFile} is no Ed25519 key.`)
  return { feed, publicKey: publicKeyOf(privateKey), privateKey }
}

function installationSettings(): string | undefined {
  const file = config.PEXARO_PACKAGE_ENV
  if (!file) return undefined
  const text = readFileSync(file, 'utf8')
  const faults = faultsIn(parseEnv(text))
  if (faults.length > 0) throw new Error(`With these settings no package would start (${file}):\n${faults.join('\n')}`)
  console.log(`Everything in ${file} goes into the packages and becomes public.`)
  return text
}
