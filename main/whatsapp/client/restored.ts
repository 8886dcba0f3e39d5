import type { WaMessage } from '../../../shared/whatsapp.ts'
import { loadProtocolLibrary } from './library.ts'

/** A message as the client gives it, from what JSON has made of it. */
export async function messageFrom(stored: WaMessage): Promise<WaMessage> {
  const { proto } = await loadProtocolLibrary()
  return stored.message ? { ...stored, message: proto.Message.fromObject(stored.message) } : stored
}
