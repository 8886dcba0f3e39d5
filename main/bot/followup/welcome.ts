import type { FollowUpRecord } from '../../../shared/followups.ts'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { latestWords } from '../chat/index.ts'
import { decisionOn } from '../llm/index.ts'

/** The last words of the conversations after which a model wants the customer reminded: it is asked once for all steps. */
const open = new WeakSet<object>()

/**
 * Whether a good salesperson would send a customer this step, after what was said: he may have settled everything with
 * the owner, have got what he wanted, or be angry. Where no model can tell, he gets it.
 */
export async function isWelcome(instanceId: string, record: FollowUpRecord, step: FollowUpStep): Promise<boolean> {
  const customer = { instanceId, chatId: record.numero }
  // Offers that came since change nothing.
  const last = latestWords(customer).findLast(({ isUnasked }) => !isUnasked)
  if (!last || open.has(last)) return true
  if ((await decisionOn(customer, questionFor(step))) === 'no') return false
  open.add(last)
  return true
}

const questionFor = ({ prompt }: FollowUpStep): string =>
  `Desde então ninguém escreveu mais. Agora a loja quer mandar a ele, sem que ele tenha pedido, uma mensagem a partir deste texto:
"""
${prompt}
"""

Um bom vendedor mandaria essa mensagem a esse cliente? Responda apenas SIM ou NÃO.
NÃO: ele já comprou, já marcou ou já resolveu o que queria; recusou; combinou algo com a loja; ainda espera uma resposta dela; a loja não tem o que ele procura; ele reclama de algo ou passa por um momento difícil; não era com a loja que ele queria falar.
SIM: em qualquer outro caso, também quando ele só perguntou algo, ouviu a resposta e não escreveu mais.`
