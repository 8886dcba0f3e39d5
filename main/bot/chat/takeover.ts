/** The chats that a person looks after, at whatever instance the customer writes. */
const excludedNumbersByIntervention = new Set<string>()

export function addExcludedNumbersByIntervention(chatId: string): void {
  excludedNumbersByIntervention.add(chatId)
  console.log(`🙋 A conversa ${chatId} fica com uma pessoa; o assistente não responde`)
}

export function deleteExcludedNumbersByIntervention(chatId: string): void {
  excludedNumbersByIntervention.delete(chatId)
}

export const hasExcludedNumbersByIntervention = (chatId: string): boolean => excludedNumbersByIntervention.has(chatId)
