import { settings } from '../state.ts'
import { changeSettings } from './save.ts'

/** Keeps an account's campaigns from a customer. Whether he is on the list, and on the disk. */
export function adicionarNumeroNaBlacklist(numero: string, instanceId: string): boolean {
  const entry = numero.replace('@s.whatsapp.net', '')
  const record = settings.get(instanceId)
  if (!record) {
    console.error(`❌ [BLACKLIST] Nenhuma configuração para a instância ${instanceId}`)
    return false
  }
  const numbers = record.BLACKLIST_DISPARO_INTELIGENTE ?? []
  if (numbers.includes(entry)) {
    console.log(`[BLACKLIST] ${entry} já está na lista`)
    return true
  }
  try {
    changeSettings(instanceId, () => ({ BLACKLIST_DISPARO_INTELIGENTE: [...numbers, entry] }), 2)
    console.log(`[BLACKLIST] ${entry} não recebe mais campanhas`)
    return true
  } catch (error) {
    console.error(`❌ [BLACKLIST] ${entry} não gravado:`, error)
    return false
  }
}
