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

export const endSession = async (...request: Parameters<Connections['endSession']>): Promise<void> =>
  (await loaded)?.endSession(...request)

export const endAllSessions = async (): Promise<void> => (await loaded)?.endAllSessions()
