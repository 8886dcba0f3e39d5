import type { AuthenticationState, SignalDataSet } from 'baileys'
import type { ProtocolLibrary } from './library.ts'

/** What proves to WhatsApp that an account is paired with this application. */
export interface Credentials {
  state: AuthenticationState
  save(): Promise<void>
  /** Resolves when the last write is done; none begins after this. */
  close(): Promise<void>
}

/** Reads the credentials in the folder, or makes new ones, and follows what is written there. */
export async function openCredentials(
  folder: string,
  useMultiFileAuthState: ProtocolLibrary['useMultiFileAuthState'],
): Promise<Credentials> {
  const { state, saveCreds } = await useMultiFileAuthState(folder)
  const pending = new Set<Promise<void>>()
  let closed = false

  async function write(work: () => void | Promise<void>): Promise<void> {
    if (closed) return
    const writing = Promise.resolve(work())
    pending.add(writing)
    await writing.finally(() => pending.delete(writing))
  }

  return {
    state: { ...state, keys: { ...state.keys, set: (data: SignalDataSet) => write(() => state.keys.set(data)) } },
    save: () => write(saveCreds),
    async close() {
      closed = true
      await Promise.allSettled(pending)
    },
  }
}
