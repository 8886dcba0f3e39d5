import { HOUR_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { delay, inBackground } from '../../timing.ts'
import { backAt, LONGEST_WAIT_MS, silentSince, takenOverAt, waitsForAnswer } from '../chat/index.ts'
import { readWords } from '../llm/index.ts'
import { callStaff, latestLines } from '../notices/index.ts'
import type { Turn } from '../turn.ts'
import { yesOrNoIn } from '../words/index.ts'
import { textsOf } from './texts.ts'

const PATIENCE_MS = HOUR_MS

/**
 * A person who has written to a customer may have gone home, or have his hands full, when the next question comes. Where the
 * assistant is silent for hours, the staff hear of it.
 */
export function remindsOf(turn: Turn): void {
  // A chat that was switched off by word is nobody's business.
  const isTakenOver = (takenOverAt(turn.chatId) ?? Infinity) <= now()
  const isAlone = isTakenOver && backAt(turn) - now() > LONGEST_WAIT_MS
  if (!isAlone || turn.settings.NUMEROS_NOTIFICACAO.length === 0) return
  const since = silentSince(turn)
  inBackground('A equipe não soube de quem espera uma pessoa', async () => {
    await delay(PATIENCE_MS)
    const isOpen = silentSince(turn) === since && waitsForAnswer(turn) && (await wantsMore(turn))
    if (isOpen) await callStaff(turn, textsOf(turn.instanceId).isForgotten)
  })
}

/** "Combinado, vou sim" leaves nothing open. Where no model can tell, something is. */
async function wantsMore(turn: Turn): Promise<boolean> {
  const prompt = `Um cliente escreveu a uma loja pelo WhatsApp:
"""
${latestLines(turn).join('\n')}
"""

A última mensagem dele ainda não tem resposta. Ele espera uma, ou que alguém da loja faça alguma coisa? Responda apenas SIM ou NÃO.
NÃO: ele só agradece, se despede ou confirma o que já ficou combinado.`
  return yesOrNoIn((await readWords({ prompt, instanceId: turn.instanceId })) ?? '') !== 'no'
}
