import { closeJournals } from '../../storage/index.ts'

type Connections = typeof import('./connection.ts')

let loaded: Promise<Connections> | undefined

/** What holds the lines open loads with the first connection, not with the window. While a virus scanner holds it, later. */
export async function connections(): Promise<Connections> {
  loaded ??= import('./connection.ts')
  return loaded.catch(error => {
    loaded = undefined
    throw error
  })
}

export const connectWhatsApp = async (instanceId: string): Promise<void> =>
  (await connections()).connectWhatsApp(instanceId)

/** Of an account without one, another account may have asked what is known of its customers. */
export async function endSession(...request: Parameters<Connections['endSession']>): Promise<void> {
  await (await loaded)?.endSession(...request)
  closeJournals(request[0])
}

export const endAllSessions = async (): Promise<void> => (await loaded)?.endAllSessions()
