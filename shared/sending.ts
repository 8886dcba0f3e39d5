import * as v from 'valibot'

const text = v.fallback(v.string(), '')
const to = { instanceId: text, chatId: text }

export const sendingCalls = {
  'send-message': v.tuple([v.object({ ...to, messageToSend: text })]),
  'send-media-webhook': v.tuple([
    v.object({ ...to, mediaBase64: text, caption: text, mimetypeHint: v.nullish(v.string()) }),
  ]),
  'check-whatsapp-number': v.tuple([v.object(to)]),
  'add-excluded-number': v.tuple([v.object({ chatId: text })]),
}

export type Sending = { success: true; message: string } | { success: false; error: string }

export interface SendingAnswers {
  'send-message': Sending
  'send-media-webhook': Sending
  'check-whatsapp-number': { exists: true; jid: string } | { exists: false; error?: string }
  'add-excluded-number': Sending
}
