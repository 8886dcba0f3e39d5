import { createPublicKey, hash, type KeyObject, sign } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { basename } from 'node:path'
import { json } from 'node:stream/consumers'
import { entriesOf } from '../../main/storage/index.ts'
import type { Release, SignedRelease } from '../../main/updates/feed.ts'
import { type SystemName, systems } from './systems.ts'

/** What the feed has to say of a finished package, so that installed ones fetch it. */
export async function release(zip: string, system: SystemName, privateKey: KeyObject): Promise<SignedRelease> {
  const { root } = systems[system]
  const content = await readFile(zip)
  const found = await lookInto(zip, `${root}/app/package.json`)
  const sha512 = hash('sha512', content, 'base64')
  return signed({ ...found, system, file: basename(zip), size: content.length, sha512, root }, privateKey)
}

export function signed(release: Release, privateKey: KeyObject): SignedRelease {
  const entry = JSON.stringify(release)
  return { entry, signature: sign(null, Buffer.from(entry), privateKey).toString('base64') }
}

/** The half of the key that goes into the packages: they install only what the other half has signed. */
export const publicKeyOf = (privateKey: KeyObject): string =>
  createPublicKey(privateKey).export({ type: 'spki', format: 'der' }).toString('base64')

async function lookInto(zip: string, packageFile: string): Promise<Pick<Release, 'version' | 'unpackedSize'>> {
  let unpackedSize = 0
  let version: string | undefined
  for await (const { name, entry, archive } of entriesOf(zip)) {
    unpackedSize += entry.uncompressedSize
    if (name === packageFile) ({ version } = (await json(await archive.openReadStreamPromise(entry))) as Release)
  }
  if (!version) throw new Error(`${zip} holds no ${packageFile}`)
  return { version, unpackedSize }
}
