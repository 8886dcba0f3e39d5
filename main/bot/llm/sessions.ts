import type { ServiceError } from './failures.ts'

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
