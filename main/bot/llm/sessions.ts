/** What an engine remembers of its chats. */
export interface Sessions<Session> {
  /** The instance's sessions by chat id. Whoever still holds them when they are forgotten writes into the void. */
  of(instanceId: string): Map<string, Session>
  forget(instanceId: string): void
  /** Every instance's sessions. */
  all(): Iterable<[instanceId: string, sessions: Map<string, Session>]>
}

export function createSessions<Session>(): Sessions<Session> {
  const instances = new Map<string, Map<string, Session>>()
  return {
    of(instanceId) {
      const sessions = instances.get(instanceId) ?? new Map()
      instances.set(instanceId, sessions)
      return sessions
    },
    forget: instanceId => void instances.delete(instanceId),
    all: () => instances,
  }
}
