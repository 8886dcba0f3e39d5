import { settings } from '../../../state.ts'
import { serviceFetch, usableKey } from '../clients.ts'
import type { ChatMessage, Engine } from '../engine.ts'
import { asServiceError, ServiceError } from '../failures.ts'
import { promptWithFiles } from '../file-reply.ts'

/** A chat service that keeps the conversations itself, by the chat's id. */
export const ondrix: Engine = { name: 'Ondrix', reply: mainOndrix }

async function mainOndrix(message: ChatMessage): Promise<string | undefined> {
  const { currentMessage, files, chatId, instanceId } = message
  const text = files?.length ? promptWithFiles(message, currentMessage) : currentMessage
  try {
    const answer = await post(instanceId, { message: text, messageServiceId: chatId })
    return typeof answer.response === 'string' ? answer.response : undefined
  } catch (cause) {
    throw asServiceError(cause)
  }
}

async function post(instanceId: string, message: object) {
  // No window edits these two: they are as an earlier version has left them, a key of digits perhaps as a number.
  const { ONDRIX_URL, ONDRIX_API_KEY } = settings.get(instanceId)!
  const key = String(ONDRIX_API_KEY ?? '')
  const response = await serviceFetch(ONDRIX_URL ?? '', {
    method: 'POST',
    headers: { 'x-api-key': key && usableKey(key), 'Content-Type': 'application/json' },
    body: JSON.stringify(message),
  })
  const answer = await response.text()
  if (!response.ok) throw new ServiceError({ status: response.status, message: answer })
  return asJson(answer)
}

function asJson(text: string) {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
