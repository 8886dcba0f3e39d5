import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings, socketClients } from '../../state.ts'
import { phoneOf } from '../../whatsapp/status.ts'
import { isSentByUs } from '../sending/index.ts'

/** Whether another account's assistant wrote a message to this one: the two would answer each other for ever. */
export const isByAssistant = ({ key }: WaMessage): boolean => !key.fromMe && settings.size > 1 && isSentByUs(key.id!)

/** Whether another account on the same phone answers its customers, who would otherwise hear everything twice. */
export function isServedByOther(instanceId: string): boolean {
  const phone = phoneOf(instanceId)
  const first = [...socketClients.keys()].find(id => phoneOf(id) === phone)
  return phone !== undefined && first !== instanceId
}
