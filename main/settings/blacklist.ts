import { blockedBy } from '../../shared/phone-numbers.ts'
import { settings } from '../state.ts'
import { changeSettings } from './channels.ts'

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
  return isKept(instanceId, [...numbers, entry], `${entry} não recebe mais campanhas`)
}

/** Lets an account's campaigns reach a customer again, in whatever form his number stands on the list. */
export function removeFromBlacklist(number: string, instanceId: string): boolean {
  const numbers = settings.get(instanceId)?.BLACKLIST_DISPARO_INTELIGENTE ?? []
  const others = numbers.filter(entry => !blockedBy([entry])(number))
  return others.length === numbers.length || isKept(instanceId, others, `${number} volta a receber campanhas`)
}

function isKept(instanceId: string, numbers: string[], news: string): boolean {
  try {
    changeSettings(instanceId, () => ({ BLACKLIST_DISPARO_INTELIGENTE: numbers }), 2)
    console.log(`[BLACKLIST] ${news}`)
    return true
  } catch (error) {
    console.error(`❌ [BLACKLIST] Não gravado: ${news}:`, error)
    return false
  }
}
