import { verify } from 'node:crypto'
import { text } from 'node:stream/consumers'
import { Agent } from 'undici'
import * as v from 'valibot'
import { isPlainFileName } from '../storage/index.ts'
import { persist } from '../timing.ts'
import type { Feed } from './build.ts'
import { failures } from './texts.ts'
import { hasFailed, isNewer, versionPattern } from './versions.ts'

const positive = v.pipe(v.number(), v.safeInteger(), v.minValue(1))

const release = v.object({
  version: v.pipe(v.string(), v.regex(versionPattern)),
  system: v.string(),
  /** The package's name in the feed. */
  file: v.pipe(v.string(), v.check(isPlainFileName)),
  size: positive,
  unpackedSize: positive,
  /** In Base64. */
  sha512: v.string(),
  /** The folder in the package that holds `runtime` and `app`. */
  root: v.string(),
})
export type Release = v.InferOutput<typeof release>

const signedRelease = v.object({
  /** A `Release` as JSON, signed as it stands. */
  entry: v.string(),
  /** In Base64. */
  signature: v.string(),
})
/** What the feed holds at `<system>.json`. */
export type SignedRelease = v.InferOutput<typeof signedRelease>

const MOST_BYTES = 10_000
const PATIENCE_MS = 30_000
/** When the application starts with the system, the network may come up after it. */
const PAUSES_MS = [10_000, 30_000, 60_000]

/** The feed's version where it is newer than this one. The feed is a stranger until its signature is checked. */
export async function newerRelease({ system, feed, publicKey }: Feed): Promise<Release | undefined> {
  const { entry, signature } = v.parse(signedRelease, JSON.parse(await answerOf(`${feed}/${system}.json`)))
  const key = { key: Buffer.from(publicKey, 'base64'), format: 'der', type: 'spki' } as const
  if (!verify(null, Buffer.from(entry), key, Buffer.from(signature, 'base64'))) throw new Error(failures.signature)
  const found = v.parse(release, JSON.parse(entry))
  if (found.system !== system) throw new Error(failures.system(found.system))
  return isNewer(found.version) && !hasFailed(found.version) ? found : undefined
}

const answerOf = (address: string): Promise<string> =>
  persist(() => text(ask(address, MOST_BYTES, AbortSignal.timeout(PATIENCE_MS))), PAUSES_MS, isOffline)

/** `fetch` raises a `TypeError` where nobody was reached. */
const isOffline = (error: unknown): boolean => error instanceof TypeError

/** The dispatcher of Node.js itself ends the process where a server closes the connection before its answer is read. */
const dispatcher = new Agent()

/** What lies at an address, piece by piece, and never more than it may be. */
export async function* ask(address: string, mostBytes: number, signal?: AbortSignal): AsyncGenerator<Uint8Array> {
  const response = await fetch(address, { signal, dispatcher })
  if (!response.ok || !response.body) throw new Error(failures.status(address, response.status))
  let bytes = 0
  for await (const piece of response.body) {
    bytes += piece.length
    if (bytes > mostBytes) throw new Error(failures.tooLong(address))
    yield piece
  }
}
