import { HOUR_MS, MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { delay, inBackground } from '../../timing.ts'
import { isBackInTime, silentSince, takenOverAt, waitsForAnswer } from '../chat/index.ts'
import { decisionOn } from '../llm/index.ts'
import { callStaff } from '../notices/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { isLeftToStaff } from './additions.ts'
import { textsOf } from './texts.ts'

/** Whoever has written to a customer within the hour may be about to answer him. */
const TIME_OF_PERSON_MS = HOUR_MS
const LEAST_PATIENCE_MS = 10 * MINUTE_MS

/**
 * A person who has written to a customer may have gone home, or have his hands full, when the next question comes. Where the
 * assistant is silent for hours, the staff hear of it.
 */
export const forgotten: Stage = turn => {
  // A chat that was switched off by word is nobody's business.
  const isTakenOver = (takenOverAt(turn.chatId) ?? Infinity) <= now()
  const isAlone = isTakenOver && !isLeftToStaff(turn) && !isBackInTime(turn)
  if (isAlone && turn.settings.NUMEROS_NOTIFICACAO.length > 0) {
    inBackground('A equipe não soube de quem espera uma pessoa', () => remindsOf(turn))
  }
  return false
}

async function remindsOf(turn: Turn): Promise<void> {
  const since = silentSince(turn)
  await delay(Math.max(takenOverAt(turn.chatId)! + TIME_OF_PERSON_MS - now(), LEAST_PATIENCE_MS))
  if (silentSince(turn) !== since || !waitsForAnswer(turn)) return
  // Where no model can tell, he does: nobody has heard what he says by voice.
  const isWaiting = !turn.typedText || (await decisionOn(turn, question)) !== 'no'
  if (isWaiting) await callStaff(turn, textsOf(turn.instanceId).isForgotten)
}

const question = `A última mensagem dele ainda não tem resposta. Ele espera uma, ou diz algo que a loja precisa saber ou fazer? Responda apenas SIM ou NÃO.
SIM: também se ele aceita, escolhe ou autoriza o que a loja lhe ofereceu ou perguntou.
NÃO: ele só agradece, se despede ou confirma o que já ficou combinado.`
