import type { WaMessage } from '../../../shared/whatsapp.ts'
import { partOf } from './content.ts'

/** A document goes by its name: phones call the type of a file what they like. */
const isDocument = (msg: WaMessage, names: RegExp, types?: RegExp): boolean => {
  const { fileName, mimetype } = partOf(msg, 'documentMessage') ?? {}
  return names.test(fileName ?? '') || Boolean(types?.test(mimetype ?? ''))
}

export const isSheet = (msg: WaMessage): boolean => isDocument(msg, /\.xlsx?$/i)

export const isPdf = (msg: WaMessage): boolean => isDocument(msg, /\.pdf$/i, /^application\/pdf$/)

/** Whether somebody says something aloud, also in a recording that he sends as a document. */
export const isRecording = (msg: WaMessage): boolean =>
  Boolean(partOf(msg, 'audioMessage')) || isDocument(msg, /\.(ogg|opus|mp3|m4a|wav|aac|flac)$/i, /^audio\//)

/** Whether a message brings something to look at, beside its words. */
export const bringsFile = (msg: WaMessage): boolean =>
  !isRecording(msg) && (['imageMessage', 'videoMessage', 'documentMessage'] as const).some(kind => partOf(msg, kind))
