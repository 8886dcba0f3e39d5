import type { WAVersion } from 'baileys'
import type { ProtocolLibrary } from './library.ts'

const PATIENCE_MS = 10_000

let newest: WAVersion | undefined
let isOutdated = false

/** Has the next session ask for today's version, since WhatsApp has refused this one. */
export const versionRefused = (): void => {
  isOutdated = true
}

/** The version of the protocol that a session is to speak; none while the client's own is good enough. */
export async function protocolVersion({ fetchLatestWaWebVersion }: ProtocolLibrary): Promise<{ version?: WAVersion }> {
  if (isOutdated) {
    const { version, isLatest } = await fetchLatestWaWebVersion({ signal: AbortSignal.timeout(PATIENCE_MS) })
    console.log(`📡 Versão do protocolo do WhatsApp: ${version.join('.')}, a mais recente: ${isLatest ? 'sim' : 'não'}`)
    if (isLatest) newest = version
    isOutdated = false
  }
  return newest ? { version: newest } : {}
}
