import { numberToCall } from '../../../shared/phone-numbers.ts'
import { settings } from '../../state.ts'
import { chat } from '../sending/index.ts'

/** How the staff reads of a customer. Some have given themselves no name. */
export const customerNamed = (name: string | null | undefined, chatId: string): string =>
  `O cliente: ${name || 'não informado'}, número: ${numberToCall(chatId)}`

/**
 * Writes to the numbers of the owner's staff, also where somebody has just written to them from the shop's phone. Gives
 * for each number whether the notice went out; nobody has to wait for that, and no failure leaves here.
 */
export function tellStaff(instanceId: string, text: string): Promise<boolean>[] {
  const { NUMEROS_NOTIFICACAO } = settings.get(instanceId)!
  // Owners have typed blanks and a "+" as well, and some number twice.
  const numbers = new Set(NUMEROS_NOTIFICACAO.map(number => number.replace(/\D/g, '')))
  return [...numbers].map(async number => {
    try {
      return await chat(instanceId, `${number}@s.whatsapp.net`).say(text, { evenIfTakenOver: true })
    } catch (error) {
      console.error(`❌ O aviso para ${number} não foi enviado:`, error)
      return false
    }
  })
}
