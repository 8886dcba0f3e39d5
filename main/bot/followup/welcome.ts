import type { FollowUpRecord } from '../../../shared/followups.ts'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { latestWords } from '../chat/index.ts'
import { readWords } from '../llm/index.ts'
import { yesOrNoIn } from '../words/index.ts'

/** The customers whom a model wants reminded. A step that cannot be written yet comes up every minute. */
const welcome = new WeakSet<FollowUpRecord>()

/**
 * Whether a good salesperson would send a customer this step, after what was said since the last one: he may have settled
 * everything with the owner, have got what he wanted, or be angry. Where no model can tell, he gets it.
 */
export async function isWelcome(instanceId: string, record: FollowUpRecord, step: FollowUpStep): Promise<boolean> {
  const said = latestWords({ instanceId, chatId: record.numero })
  if (said.length === 0 || said.at(-1)!.isUnasked || welcome.has(record)) return true
  const conversation = said.map(({ by, words }) => `${by === 'customer' ? 'Cliente' : 'Loja'}: ${words}`).join('\n')
  const reply = await readWords({ prompt: promptFor(conversation, step.prompt), instanceId })
  if (yesOrNoIn(reply ?? '') === 'no') return false
  welcome.add(record)
  return true
}

const promptFor = (conversation: string, reminder: string): string =>
  `Um cliente escreveu a uma loja pelo WhatsApp:
"""
${conversation}
"""

Desde então ninguém escreveu mais. Agora a loja quer mandar a ele, sem que ele tenha pedido, uma mensagem a partir deste texto:
"""
${reminder}
"""

Um bom vendedor mandaria essa mensagem a esse cliente? Responda apenas SIM ou NÃO.
NÃO: ele já comprou, já marcou ou já resolveu o que queria; recusou; combinou algo com a loja; a loja não tem o que ele procura; ele reclama de algo ou passa por um momento difícil; não era com a loja que ele queria falar.
SIM: em qualquer outro caso, também quando ele só perguntou algo, ouviu a resposta e não escreveu mais.`
