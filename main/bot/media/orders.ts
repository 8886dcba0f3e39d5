import { SECOND_MS } from '../../../shared/units.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { delay } from '../../timing.ts'
import type { Line } from '../chat/index.ts'
import { partOf } from './content.ts'

const PATIENCE_MS = 10 * SECOND_MS

/** What a customer has put into his cart, in lines: his message tells only how many things there are. */
export async function itemsOrdered({ session }: Line, msg: WaMessage): Promise<string[]> {
  const { orderId, token } = partOf(msg, 'orderMessage') ?? {}
  if (!orderId || !token || !session) return []
  try {
    const items = await Promise.race([session.itemsOf(orderId, token), delay(PATIENCE_MS)])
    return (items ?? []).map(({ name, quantity }) => `- ${quantity} × ${name}`)
  } catch (error) {
    console.warn('🛒 O WhatsApp não diz o que há no pedido:', error)
    return []
  }
}
