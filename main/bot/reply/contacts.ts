import { contactsIn, isSheet } from '../media/index.ts'
import { isStaff } from '../notices/index.ts'
import type { Turn } from '../turn.ts'
import { sheetPreview } from './texts.ts'

/** Tells one of the shop's people who sends a contact list how to make a campaign of it; false for anything else. */
export async function takesContacts(turn: Turn): Promise<boolean> {
  const sheet = turn.heard.map(({ msg }) => msg).find(isSheet)
  if (!sheet || turn.text.trim() || !turn.settings.SENHA_DISPARO_IA?.trim() || !isStaff(turn)) return false
  // One that cannot be read is the model's to answer.
  const numbers = await contactsIn(sheet).catch(() => [])
  if (numbers.length > 0) await turn.say(sheetPreview(turn.instanceId, numbers))
  return numbers.length > 0
}
