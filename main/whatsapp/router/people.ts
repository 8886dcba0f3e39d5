import type { InstanceSettings } from '../../../shared/settings.ts'
import {
  addExcludedNumbersByIntervention,
  chatsAtWork,
  deleteExcludedNumbersByIntervention,
  getChatFluxo,
  hasExcludedNumbersByIntervention,
} from '../../bot/chat/index.ts'
import { hasSentMessagesIds, sendMessage } from '../../bot/sending/index.ts'
import { settings } from '../../state.ts'
import { after, inBackground } from '../../timing.ts'
import { type Arrival, typedText } from './arrival.ts'
import { switchedOff, switchedOn } from './texts.ts'

const HOUR_MS = 3_600_000

/** Leaves a chat to the person who looks after it, and switches the assistant off and on by word. */
export function obeyPeople(arrival: Arrival): boolean {
  const { chatId, instanceId, msg } = arrival
  const order = orderIn(
    {
      text: typedText(msg),
      isByOwner: Boolean(msg.key.fromMe && msg.key.id && !hasSentMessagesIds(msg.key.id)),
      isActive: chatsAtWork(instanceId).activeChatId.has(chatId),
      isTakenOver: hasExcludedNumbersByIntervention(chatId),
    },
    settings.get(instanceId)!,
  )
  if (order) actions[order](arrival)
  return order !== undefined
}

interface Situation {
  /** In lower case. */
  text: string
  /** The owner wrote it on his own phone. */
  isByOwner: boolean
  /** The assistant has answered the chat within a day. */
  isActive: boolean
  /** A person has taken the chat over. */
  isTakenOver: boolean
}

type Wishes = Pick<InstanceSettings, 'GATILHO_ATIVAR_IA' | 'GATILHO_DESATIVAR_IA' | 'MODO_CAMPANHA'>

type Order = 'switchOff' | 'switchOn' | 'takeOver' | 'staySilent'

/** What a message asks of the assistant; nothing when it is just a message. */
export function orderIn({ text, isByOwner, isActive, isTakenOver }: Situation, wishes: Wishes): Order | undefined {
  const { GATILHO_ATIVAR_IA, GATILHO_DESATIVAR_IA, MODO_CAMPANHA } = wishes
  const isWord = (word: string | undefined) => Boolean(word) && text === word!.toLowerCase()
  if (isTakenOver && isActive) return isWord(GATILHO_ATIVAR_IA) ? 'switchOn' : 'staySilent'
  if (isWord(GATILHO_DESATIVAR_IA)) return 'switchOff'
  if (isWord(GATILHO_ATIVAR_IA)) return 'switchOn'
  return isByOwner && isActive && MODO_CAMPANHA !== true ? 'takeOver' : undefined
}

const actions: Record<Order, (arrival: Arrival) => void> = {
  switchOff(arrival) {
    const { instanceId, chatId } = arrival
    chatsAtWork(instanceId).activeChatId.add(chatId)
    addExcludedNumbersByIntervention(chatId)
    confirm(arrival, settings.get(instanceId)!.MENSAGEM_APOS_DESATIVAR_IA || switchedOff)
  },

  switchOn(arrival) {
    deleteExcludedNumbersByIntervention(arrival.chatId)
    console.log(`🙋 O assistente volta a responder na conversa ${arrival.chatId}`)
    confirm(arrival, settings.get(arrival.instanceId)!.MENSAGEM_APOS_ATIVAR_IA || switchedOn)
  },

  takeOver({ instanceId, chatId }) {
    const flowId = getChatFluxo(chatId)
    if (flowId) {
      console.log(`🙋 A conversa ${chatId} está no fluxo ${flowId}: a intervenção humana não é aplicada`)
      return
    }
    addExcludedNumbersByIntervention(chatId)
    const hours = Number(settings.get(instanceId)!.HORAS_PARA_REATIVAR_IA)
    console.log(`🙋 Intervenção humana na conversa ${chatId}; o assistente volta em ${hours} horas`)
    after(hours * HOUR_MS, () => deleteExcludedNumbersByIntervention(chatId))
  },

  staySilent({ chatId }) {
    console.log(`🙋 A conversa ${chatId} está com uma pessoa: mensagem ignorada`)
  },
}

function confirm({ chatId, sock, instanceId }: Arrival, messageToSend: string): void {
  inBackground('Confirmação não enviada', () => sendMessage({ chatId, sock, messageToSend, instanceId }))
}
