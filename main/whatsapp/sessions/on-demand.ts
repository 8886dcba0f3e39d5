type Connections = typeof import('./connection.ts')

let loaded: Promise<Connections> | undefined

/** What holds the lines open loads with the first connection, not with the window. */
export const connections = (): Promise<Connections> => (loaded ??= import('./connection.ts'))

export const connectWhatsApp = async (instanceId: string): Promise<void> =>
  (await connections()).connectWhatsApp(instanceId)

export const endSession = async (...request: Parameters<Connections['endSession']>): Promise<void> =>
  (await loaded)?.endSession(...request)

export const endAllSessions = async (): Promise<void> => (await loaded)?.endAllSessions()
