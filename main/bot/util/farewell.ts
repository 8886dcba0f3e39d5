import type { FollowUpSettings } from '../../../shared/settings.ts'

/** Whether a text is one of the words with which customers end their reminders. An emptied one is none. */
export function farewellIn(text: string, settings: FollowUpSettings): { isOptOut: boolean; isBought: boolean } {
  const typed = text.trim().toLowerCase()
  const isTyped = (keyword: string) =>
    settings.FOLLOW_UP === 'habilitada' && typed !== '' && typed === keyword.toLowerCase()
  return {
    isOptOut: isTyped(settings.PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP),
    isBought: isTyped(settings.PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP),
  }
}
