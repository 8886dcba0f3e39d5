import { standardText } from '../../../shared/defaults.ts'
import type { Intent } from '../../../shared/intents.ts'
import { reportRefusal } from '../../whatsapp/status.ts'
import { isPromised, registerWordsOnHistory, rememberWords, waitsAnew } from '../chat/index.ts'
import { enviarWebhookResumoConversa } from '../flows/index.ts'
import { generateCustomResponseRESUMO_CONVERSA } from '../llm/index.ts'
import { gistForModel, gistOf } from '../media/index.ts'
import { callStaff, latestLines, noticeOf } from '../notices/index.ts'
import type { Turn } from '../turn.ts'
import { leaveToStaff } from './additions.ts'
import { textsOf } from './texts.ts'

/**
 * Tells the staff what a customer wants, and the customer that they know. False where he has just read that: many write
 * their address in three messages, and the assistant answers the others. So it does where they cannot be told.
 */
export async function tellOfIntent(turn: Turn, intent: Intent): Promise<boolean> {
  const { chatId, settings } = turn
  console.log(`🔔 ${chatId} expressa a intenção ${intent}`)
  const news = await newsOf(turn, intent)
  const isLeftToStaff = settings.ASSISTENTE_AO_SOLICITAR_RESUMO === true
  const hasJustRead = isPromised(turn) && !isLeftToStaff
  if (isLeftToStaff) leaveToStaff(turn)
  const isTold = await callStaff(turn, news)
  if (hasJustRead) {
    waitsAnew(turn)
    return false
  }
  return (await tellCustomer(turn, isTold)) || isLeftToStaff
}

/** What the staff reads. The owner's system gets a summary, too. */
async function newsOf(turn: Turn, intent: Intent): Promise<string> {
  // Of a picture alone the staff would read no more than that there is one.
  if (!turn.typedText) rememberWords(turn, 'customer', await gistOf(turn))
  const head = headOf(turn, intent)
  // The name of the setting says the opposite of what it does.
  if (turn.settings.IA_DESATIVADA === false) return head
  const summary = await summaryOf(turn)
  tellFlows(turn, summary ?? noticeOf(turn, head))
  return summary ?? head
}

/** The owner's own text always goes out. False where there is none, and nobody of the staff knows. */
async function tellCustomer(turn: Turn, isTold: boolean): Promise<boolean> {
  const { LANG, MENSAGEM_NOTIFICACAO, NUMEROS_NOTIFICACAO } = turn.settings
  const answer = MENSAGEM_NOTIFICACAO.trim() || (isTold && standardText('MENSAGEM_NOTIFICACAO', LANG))
  if (!answer) return false
  registerWordsOnHistory(turn, await gistForModel(turn))
  await turn.say(answer, { evenIfTakenOver: true, isNews: true, owes: true })
  // Where WhatsApp lets nobody of the staff hear of him, the customer would wait in vain.
  if (!isTold && NUMEROS_NOTIFICACAO.length > 0) reportRefusal(turn.instanceId, turn.chatId, true)
  return true
}

/** Nothing where the model has failed. */
const summaryOf = (turn: Turn): Promise<string | undefined> =>
  generateCustomResponseRESUMO_CONVERSA({
    instanceId: turn.instanceId,
    activeChatId: turn.chatId,
    historico: latestLines(turn),
  })

/** The first intent's text can stand for itself; it does so only where it describes the intent to a model. */
function headOf({ instanceId, settings }: Turn, intent: Intent): string {
  const wish = settings[`INTENCAO_${intent}_MENSAGEM`]
  const isDescribed = settings.IA_PARA_INTENCAO === true && intent === 1
  return isDescribed ? wish : `${settings.MENSAGEM_NOTIFICACAO} \n\n ${textsOf(instanceId).whatIsWanted}: ${wish}`
}

function tellFlows({ instanceId, chatId, chatName, settings }: Turn, resumo: string): void {
  const { INTENCAO_1_MENSAGEM, INTENCAO_2_MENSAGEM, INTENCAO_3_MENSAGEM } = settings
  enviarWebhookResumoConversa(instanceId, {
    resumo,
    intencao1: INTENCAO_1_MENSAGEM,
    intencao2: INTENCAO_2_MENSAGEM,
    intencao3: INTENCAO_3_MENSAGEM,
    chatId,
    chatName,
  })
}
