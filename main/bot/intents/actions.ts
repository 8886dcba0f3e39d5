import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import { reportRefusal } from '../../whatsapp/notices.ts'
import { handToPerson } from '../chat/index.ts'
import { enviarWebhookResumoConversa } from '../flows/index.ts'
import { generateCustomResponseRESUMO_CONVERSA } from '../llm/index.ts'
import { tellStaff } from '../notices/index.ts'
import type { Turn } from '../turn.ts'
import type { Intent } from './intent.ts'
import { plainNotice } from './texts.ts'

/** Tells the staff what a customer wants, and the customer that they know. */
export async function tellOfIntent(turn: Turn, intent: Intent): Promise<void> {
  const { instanceId, chatId } = turn
  const { IA_DESATIVADA, ASSISTENTE_AO_SOLICITAR_RESUMO, MENSAGEM_NOTIFICACAO } = settings.get(instanceId)!
  console.log(`🔔 ${chatId} expressa a intenção ${intent}`)
  // The name of the setting says the opposite of what it does.
  const isSummedUp = IA_DESATIVADA !== false
  const notice = (isSummedUp && (await summaryOf(turn))) || noticeOf(turn, intent)
  if (ASSISTENTE_AO_SOLICITAR_RESUMO === true) handToPerson(chatId, Date.now())
  const notices = tellStaff(instanceId, notice)
  if (isSummedUp) tellFlows(turn, notice)
  // One of the staff is enough, and without any the customer hears it all the same.
  await Promise.any(notices).catch(() => {})
  await turn.say(MENSAGEM_NOTIFICACAO, { evenIfTakenOver: true, isNews: true })
  inBackground('Avisos à equipe', async () => {
    const reached = await Promise.all(notices)
    // Where WhatsApp lets nobody of the staff hear of him, the customer would wait in vain.
    if (reached.length > 0 && !reached.includes(true)) reportRefusal(instanceId, chatId, true)
  })
}

/** Nothing where the model has failed. */
const summaryOf = ({ instanceId, chatId, AI_SELECTED, typedText, text }: Turn): Promise<string | undefined> =>
  generateCustomResponseRESUMO_CONVERSA({
    instanceId,
    activeChatId: chatId,
    historico: [typedText || text],
    AI_SELECTED,
  })

/** The first intent's text can stand for itself; it does so only where it describes the intent to a model. */
function noticeOf(turn: Turn, intent: Intent): string {
  const { IA_PARA_INTENCAO, INTENCAO_1_MENSAGEM, MENSAGEM_NOTIFICACAO } = settings.get(turn.instanceId)!
  const isDescribed = IA_PARA_INTENCAO === true && intent === 1
  return plainNotice(isDescribed ? INTENCAO_1_MENSAGEM : MENSAGEM_NOTIFICACAO, turn)
}

function tellFlows({ instanceId, chatId, chatName }: Turn, resumo: string): void {
  const { INTENCAO_1_MENSAGEM, INTENCAO_2_MENSAGEM, INTENCAO_3_MENSAGEM } = settings.get(instanceId)!
  enviarWebhookResumoConversa(instanceId, {
    resumo,
    intencao1: INTENCAO_1_MENSAGEM,
    intencao2: INTENCAO_2_MENSAGEM,
    intencao3: INTENCAO_3_MENSAGEM,
    chatId,
    chatName,
  })
}
