import { normalizePhoneNumber } from '../../../shared/phone-numbers.ts'
import type { NumberList, OnOff } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'

/** Whether the assistant may answer a message in the chat; the log tells of one that it may not. */
export function isAllowedToProcess(instanceId: string, chatId: string): boolean {
  const reason = reasonToIgnore(instanceId, chatId)
  if (reason) console.log(`Número ${chatId} ${reason}. Ignorando mensagem.`)
  return !reason
}

/** The reason why the owner's lists keep the assistant from a chat: it is excluded, or no VIP while there are any. */
export function reasonToIgnore(instanceId: string, chatId: string): string | undefined {
  const { allowedNumbersFormatted, excludedNumbersFormatted } = getFormattedNumbers(instanceId)
  const number = normalizePhoneNumber(chatId)
  if (excludedNumbersFormatted.has(number)) return 'está na lista de excluídos'
  const isAllowed = allowedNumbersFormatted.size === 0 || allowedNumbersFormatted.has(number)
  return isAllowed ? undefined : 'não está na lista de permitidos'
}

/** The numbers of the account's active lists, in the form in which numbers are compared. */
export function getFormattedNumbers(instanceId: string) {
  const record = settings.get(instanceId)!
  return {
    allowedNumbersFormatted: numbersOf(
      record.LISTA_RESPONDER,
      record.SOMENTE_RESPONDER,
      record.LISTA_SELECIONADA_RESPONDER,
    ),
    excludedNumbersFormatted: numbersOf(record.LISTA_EXCLUSAO, record.NAO_RESPONDER, record.LISTA_SELECIONADA_EXCLUIR),
  }
}

const none: ReadonlySet<string> = new Set()

function numbersOf(isOn: OnOff, lists: NumberList[] | undefined, selected: string): ReadonlySet<string> {
  const numbers = isOn === 'habilitada' && lists?.find(({ nome }) => nome === selected)?.numeros
  return numbers ? formatted(numbers) : none
}

/** Lists are as long as the shop's address book and asked for with every message; a saved change makes a new list. */
const formattedLists = new WeakMap<string[], ReadonlySet<string>>()

function formatted(numbers: string[]): ReadonlySet<string> {
  const known = formattedLists.get(numbers)
  if (known) return known
  const list = new Set(numbers.map(normalizePhoneNumber).filter(Boolean))
  formattedLists.set(numbers, list)
  return list
}
