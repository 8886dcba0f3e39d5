import { LatestMap } from '../../latest-map.ts'
import type { ServiceError } from './requests.ts'

/** What an engine remembers of its chats; who has been silent for longest is forgotten first. */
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
      const sessions = instances.get(instanceId) ?? new LatestMap()
      instances.set(instanceId, sessions)
      return sessions
    },
    forget: instanceId => void instances.delete(instanceId),
    all: () => instances,
  }
}

/**
 * Asks within a conversation. One that has become too long for its model, or that the service has forgotten, begins
 * anew; `forget` tells whether there was anything to forget.
 */
export async function inConversation<Answer>(ask: () => Promise<Answer>, forget: () => boolean): Promise<Answer> {
  try {
    return await ask()
  } catch (error) {
    if (!isOver(error as ServiceError) || !forget()) throw error
    console.warn('🧹 A conversa recomeça, pois o serviço não pode continuá-la:', error)
    return ask()
  }
}

const endings =
  /context (window|length)|maximum prompt length|input token count|previous.response|reasoning input items/i

const isOver = ({ status, param, message }: ServiceError) =>
  status === 400 && (param === 'previous_response_id' || endings.test(message))
