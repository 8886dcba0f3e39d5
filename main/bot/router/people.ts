import { type StandardText, standardText } from '../../../shared/defaults.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { SECOND_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { after, inBackground } from '../../timing.ts'
import {
  backAt,
  dropMessages,
  handToAssistant,
  handToPerson,
  isActive,
  isBackInTime,
  isWithPerson,
  registerMessageOnHistory,
  waitsForAnswer,
} from '../chat/index.ts'
import { flowInCharge } from '../flows/index.ts'
import { typedIn } from '../media/index.ts'
import { answersNotice } from '../notices/index.ts'
import { listen } from '../pipeline.ts'
import { isAllowedToProcess } from '../util/index.ts'
import { type Arrival, lowerCaseText } from './arrival.ts'
import { readContent } from './content.ts'
import { waitsForPerson } from './for-person.ts'
import { tellLater } from './history.ts'
import { unanswered } from './texts.ts'
import { endsHere } from './turns.ts'

/** Lets a person take a chat over, and switches the assistant off and on by word. */
export function obeyPeople(arrival: Arrival): boolean {
  const { instanceId, msg, author } = arrival
  if (author === 'phone') return false
  const isByOwner = author === 'person'
  const order = orderIn(
    {
      text: lowerCaseText(msg),
      isByOwner,
      isActive: isByOwner && isActive(arrival),
      isTakenOver: isWithPerson(arrival),
    },
    settings.get(instanceId)!,
  )
  if (order) actions[order](arrival)
  if (isByOwner) tellLater(arrival)
  return order !== undefined && order !== 'staySilent'
}

/**
 * No model answers what a customer writes to a person, nor what one of the staff answers to a notice; grades for the service
 * and the words that end reminders count all the same.
 */
export function leaveToPerson(arrival: Arrival): boolean | 'waits' {
  const isTheirs = isWithPerson(arrival)
  if (!isTheirs && !answersNotice(arrival)) return false
  if (isTheirs) tellLater(arrival)
  hear(arrival)
  return isTheirs && comesBackTo(arrival) ? 'waits' : true
}

/**
 * The person may have gone: what he has not answered by the time the assistant is back, that answers. False where it comes so
 * late that an answer would surprise the customer.
 */
function comesBackTo(arrival: Arrival): boolean {
  if (!isBackInTime(arrival)) return false
  waitsForPerson(arrival)
  after(backAt(arrival) - now() + SECOND_MS, () => {
    if (isWithPerson(arrival, arrival.since) || !waitsForAnswer(arrival)) return endsHere(arrival)
    registerMessageOnHistory({ ...arrival, message: unanswered })
    readContent({ ...arrival, wasForPerson: true })
  })
  return true
}

/** Whom the owner's lists leave out can still end what the shop sends him. */
export function leaveOutByList(arrival: Arrival): boolean {
  if (isAllowedToProcess(arrival.instanceId, arrival.chatId)) return false
  if (!arrival.msg.key.fromMe) hear(arrival)
  return true
}

function hear(arrival: Arrival): void {
  const { instanceId, chatId, msg } = arrival
  const heard = [{ msg, words: typedIn(msg) }]
  inBackground(`A mensagem ${msg.key.id} não foi ouvida`, async () => {
    if (await listen({ instanceId, chatId, heard })) endsHere(arrival)
  })
}

interface Situation {
  /** In lower case. */
  text: string
  /** The owner wrote it on his own phone. */
  isByOwner: boolean
  /** The assistant speaks with the customer. */
  isActive: boolean
  /** A person looks after the chat. */
  isTakenOver: boolean
}

type Wishes = Pick<InstanceSettings, 'GATILHO_ATIVAR_IA' | 'GATILHO_DESATIVAR_IA' | 'MODO_CAMPANHA'>

type Order = 'switchOff' | 'switchOn' | 'takeOver' | 'staySilent'

/** What a message asks of the assistant; nothing when it is just a message. */
export function orderIn({ text, isByOwner, isActive, isTakenOver }: Situation, wishes: Wishes): Order | undefined {
  const { GATILHO_ATIVAR_IA, GATILHO_DESATIVAR_IA, MODO_CAMPANHA } = wishes
  const isWord = (word = '') => word.trim() !== '' && text.trim() === word.trim().toLowerCase()
  const takesOver = isByOwner && MODO_CAMPANHA !== true
  if (isTakenOver && !isWord(GATILHO_ATIVAR_IA)) return takesOver ? 'takeOver' : 'staySilent'
  if (!isTakenOver && isWord(GATILHO_DESATIVAR_IA)) return 'switchOff'
  if (isWord(GATILHO_ATIVAR_IA)) return 'switchOn'
  return takesOver && isActive ? 'takeOver' : undefined
}

/** What the customer has just written is the person's to answer as well. */
function leaveChat(arrival: Arrival, since?: number): void {
  handToPerson(arrival.chatId, since)
  for (const { msg, words } of dropMessages(arrival)) tellLater({ ...arrival, msg }, words)
}

const actions: Record<Order, (arrival: Arrival) => void> = {
  switchOff(arrival) {
    leaveChat(arrival)
    console.log(`🙋 O assistente foi desligado na conversa ${arrival.chatId}`)
    confirm(arrival, 'MENSAGEM_APOS_DESATIVAR_IA')
  },

  switchOn(arrival) {
    const { chatId } = arrival
    handToAssistant(chatId)
    console.log(`🙋 O assistente volta a responder na conversa ${chatId}`)
    confirm(arrival, 'MENSAGEM_APOS_ATIVAR_IA')
  },

  takeOver(arrival) {
    const { instanceId, chatId, since } = arrival
    const flow = flowInCharge(arrival)
    if (flow) {
      console.log(`🙋 A conversa ${chatId} está no fluxo "${flow.nome}": a intervenção humana não é aplicada`)
      return
    }
    leaveChat(arrival, since)
    const hours = settings.get(instanceId)!.HORAS_PARA_REATIVAR_IA
    console.log(`🙋 Uma pessoa escreve na conversa ${chatId}; o assistente volta ${hours} horas depois dela`)
  },

  staySilent({ chatId }) {
    console.log(`🙋 A conversa ${chatId} está com uma pessoa: o assistente não responde`)
  },
}

/** WhatsApp delivers the word again when it has not heard that it arrived. */
function confirm(arrival: Arrival, setting: StandardText): void {
  const { [setting]: written, LANG } = settings.get(arrival.instanceId)!
  const once = `word ${arrival.msg.key.id}`
  inBackground('Confirmação não enviada', () =>
    arrival.say(written || standardText(setting, LANG), { evenIfTakenOver: true, once }),
  )
}
