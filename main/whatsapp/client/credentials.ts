import { join } from 'node:path'
import type { AuthenticationCreds, AuthenticationState, SignalDataSet, SignalDataTypeMap } from 'baileys'
import { CHATS_FOLDER, contentOf, writeJson } from '../../storage/index.ts'
import { enduringKeys } from './enduring-keys.ts'
import { keyFiles } from './key-files.ts'
import { loadProtocolLibrary, type ProtocolLibrary } from './library.ts'
import { SENT_MESSAGES } from './sent-messages.ts'

/** The client keeps each key in a file of its own, which begins with the key's kind. */
const kindsOfKeys: Record<keyof SignalDataTypeMap, true> = {
  'pre-key': true,
  session: true,
  'sender-key': true,
  'sender-key-memory': true,
  'app-state-sync-key': true,
  'app-state-sync-version': true,
  'lid-mapping': true,
  'device-list': true,
  tctoken: true,
  'identity-key': true,
}
const credentialFile = new RegExp(`^(creds|(${Object.keys(kindsOfKeys).join('|')})-.+)\\.json$`)

/** Whether an entry of an account's folder belongs to its pairing with a phone. */
export const belongsToPairing = (name: string): boolean =>
  [SENT_MESSAGES, CHATS_FOLDER].includes(name) || credentialFile.test(name)

/** What proves to WhatsApp that an account is paired with this application. */
export interface Credentials {
  state: AuthenticationState
  save(): void
  /** Resolves when the last write is done; none begins after this. */
  close(): Promise<void>
}

/** Reads the credentials in the folder, or makes new ones where it holds none, and follows what is written there. */
export async function openCredentials(folder: string): Promise<Credentials> {
  const client = await loadProtocolLibrary()
  const { creds } = (await client.useMultiFileAuthState(folder)).state
  // The client takes a file that something holds for a moment for none, and would pair the account anew.
  Object.assign(creds, storedPairing(folder, client))
  const keys = enduringKeys(keyFiles(folder, client))
  const pending = new Set<Promise<void>>()
  let closed = false

  async function set(data: SignalDataSet): Promise<void> {
    if (closed) return
    const writing = Promise.resolve(keys.set(data))
    pending.add(writing)
    await writing.finally(() => pending.delete(writing))
  }

  return {
    state: { creds, keys: { ...keys, set } },
    // The client's own way leaves half a file when the computer stops, and no pairing. The form of the file is the
    // client's.
    save() {
      const content = JSON.parse(JSON.stringify(creds, client.BufferJSON.replacer))
      if (!closed) writeJson(join(folder, 'creds.json'), content)
    },
    async close() {
      closed = true
      await Promise.allSettled(pending)
    },
  }
}

/** What the folder holds; nothing where that is no pairing. Raises while something else holds the file. */
function storedPairing(folder: string, { BufferJSON }: ProtocolLibrary): AuthenticationCreds | undefined {
  const stored = contentOf(join(folder, 'creds.json'))
  return stored && JSON.parse(JSON.stringify(stored), BufferJSON.reviver)
}
