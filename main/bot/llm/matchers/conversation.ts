import { type ChatAddress, latestWords } from '../../chat/index.ts'
import { yesOrNoIn } from '../../words/index.ts'
import { readWords } from '../generators/index.ts'

/** What a model answers to a question about what was said last in a chat; nothing where none can tell. */
export async function decisionOn(chat: ChatAddress, question: string): Promise<'yes' | 'no' | undefined> {
  const lines = latestWords(chat).map(({ by, words }) => `${by === 'customer' ? 'Cliente' : 'Loja'}: ${words}`)
  const prompt = `Um cliente escreveu a uma loja pelo WhatsApp:
"""
${lines.join('\n')}
"""

${question}`
  return yesOrNoIn((await readWords({ prompt, instanceId: chat.instanceId })) ?? '')
}
