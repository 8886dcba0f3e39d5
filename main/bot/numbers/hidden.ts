import { type ChatAddress, lineOf, nameChat } from '../chat/index.ts'

/**
 * Recognises who has written before without showing his number. WhatsApp tells it only to who asks by the number, and
 * whoever writes to somebody has to ask for him anyway.
 */
export async function recognize(chat: ChatAddress): Promise<void> {
  try {
    const hiddenId = await lineOf(chat.instanceId).session?.hiddenIdOf(chat.chatId)
    if (hiddenId) nameChat(chat, hiddenId)
  } catch (error) {
    console.warn(`⚠️ O WhatsApp não diz quem é ${chat.chatId}:`, error)
  }
}
