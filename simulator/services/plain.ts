import * as v from 'valibot'
import { converse } from './conversation.ts'
import { isValidKey, Refusal, type Service } from './service.ts'

const errorBody = ({ message }: Refusal) => ({ error: message })

const ondrixRequest = v.strictObject({ message: v.string(), messageServiceId: v.string() })

/** Keeps the conversations itself, by the id that comes with each message. */
export const ondrix: Service = {
  read({ headers, body }) {
    if (!isValidKey(String(headers['x-api-key'] ?? ''))) throw new Refusal({ status: 401, message: 'Invalid API key' })
    if (!v.is(ondrixRequest, body)) throw new Refusal({ message: 'Invalid request' })
    const { message } = body
    return { kind: 'reply', text: message, unscripted: () => converse(message), inForm: response => ({ response }) }
  },
  errorBody,
}

/** Takes any webhook. */
export const hooks: Service = {
  read: ({ body }) => ({
    kind: 'reply',
    text: JSON.stringify(body),
    unscripted: () => '',
    inForm: answer => Buffer.from(answer),
  }),
  errorBody,
}
