import { closeMaps } from '../../storage/index.ts'

type Connections = typeof import('./connection.ts')

let loaded: Promise<Connections> | undefined

/**
 * What holds the lines open loads with the first connection, not with the window. Where a virus scanner keeps it from that, the
 * next call tries again.
 */
export async function connections(): Promise<Connections> {
  loaded ??= import('./connection.ts')
  return loaded.catch(error => {
    loaded = undefined
    throw error
  })
}

export const connectWhatsApp = async (instanceId: string): Promise<void> =>
  (await connections()).connectWhatsApp(instanceId)

/** Its maps may be open without a session: another account has asked what is known of a customer. */
export async function endSession(...request: Parameters<Connections['endSession']>): Promise<void> {
  await (await loaded)?.endSession(...request)
  closeMaps(request[0])
}

export const endAllSessions = async (): Promise<void> => (await loaded)?.endAllSessions()
