import { standardText } from '../../../shared/defaults.ts'
import type { Intent } from '../../../shared/intents.ts'
import { now } from '../../clock.ts'
import { reportRefusal } from '../../whatsapp/status.ts'
import { handToPerson, isPromised, registerWordsOnHistory, rememberWords, waitsAnew } from '../chat/index.ts'
import { enviarWebhookResumoConversa } from '../flows/index.ts'
import { generateCustomResponseRESUMO_CONVERSA } from '../llm/index.ts'
import { gistOf } from '../media/index.ts'
import { callStaff, latestLines, noticeOf } from '../notices/index.ts'
import type { Turn } from '../turn.ts'
import { byLanguage } from '../util/index.ts'

/**
 * Tells the staff what a customer wants, and the customer that they know. False where he has just read that: many write
 * their address in three messages, and the assistant answers the others. So it does where they cannot be told.
 */
export async function tellOfIntent(turn: Turn, intent: Intent): Promise<boolean> {
  const { instanceId, chatId, settings } = turn
  const { IA_DESATIVADA, ASSISTENTE_AO_SOLICITAR_RESUMO, LANG, MENSAGEM_NOTIFICACAO, NUMEROS_NOTIFICACAO } = settings
  console.log(`🔔 ${chatId} expressa a intenção ${intent}`)
  // Of a picture alone the staff would read no more than that there is one.
  if (!turn.typedText) rememberWords(turn, 'customer', await gistOf(turn))
  // The name of the setting says the opposite of what it does.
  const isSummedUp = IA_DESATIVADA !== false
  const summary = isSummedUp ? await summaryOf(turn) : undefined
  const news = summary ?? headOf(turn, intent)
  const isLeftToStaff = ASSISTENTE_AO_SOLICITAR_RESUMO === true
  const hasJustRead = isPromised(turn) && !isLeftToStaff
  if (isLeftToStaff) handToPerson(chatId, now())
  if (isSummedUp) tellFlows(turn, summary ?? noticeOf(turn, news))
  const isTold = await callStaff(turn, news)
  if (hasJustRead) {
    waitsAnew(turn)
    return false
  }
  // The owner's own text always goes out.
  const answer = MENSAGEM_NOTIFICACAO.trim() || (isTold && standardText('MENSAGEM_NOTIFICACAO', LANG))
  if (answer) {
    registerWordsOnHistory(turn, await gistOf(turn))
    await turn.say(answer, { evenIfTakenOver: true, isNews: true, owes: true })
  }
  // Where WhatsApp lets nobody of the staff hear of him, the customer would wait in vain.
  if (!isTold && NUMEROS_NOTIFICACAO.length > 0) reportRefusal(instanceId, chatId, true)
  return Boolean(answer) || isLeftToStaff
}

/** Nothing where the model has failed. */
const summaryOf = (turn: Turn): Promise<string | undefined> =>
  generateCustomResponseRESUMO_CONVERSA({
    instanceId: turn.instanceId,
    activeChatId: turn.chatId,
    historico: latestLines(turn),
  })

const whatIsWanted = byLanguage({
  pt: 'O que o cliente quer',
  en: 'What the customer wants',
  es: 'Lo que quiere el cliente',
})

/** The first intent's text can stand for itself; it does so only where it describes the intent to a model. */
function headOf({ instanceId, settings }: Turn, intent: Intent): string {
  const wish = settings[`INTENCAO_${intent}_MENSAGEM`]
  const isDescribed = settings.IA_PARA_INTENCAO === true && intent === 1
  return isDescribed ? wish : `${settings.MENSAGEM_NOTIFICACAO} \n\n ${whatIsWanted(instanceId)}: ${wish}`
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
