import { randomUUID } from 'node:crypto'
import { chatIdOf } from '../../../shared/phone-numbers.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { journal } from '../../storage/index.ts'
import { askerOf, type ChatAddress, ChatMap, isAsked, lineOf } from '../chat/index.ts'
import { awaited } from '../dialogue/index.ts'
import { quotedIn } from '../media/index.ts'
import { chat } from '../sending/index.ts'
import { accountsBehind, isStaff, staffOf } from './staff.ts'
import { isNotice } from './texts.ts'

/** What is on its way to the staff, by names of its own: whatever ends the process, the next one sends it. */
const unsent = journal('notices', stored => (typeof stored === 'string' ? stored : undefined))

/** Sends the notices that the last process has not. */
export function startNotices(instanceId: string): () => void {
  for (const [name, text] of [...unsent.entries(instanceId)]) tellStaff(instanceId, text, name)
  return () => {}
}

/**
 * Writes to the numbers of the owner's staff, also where somebody has just written to them from the shop's phone. Gives
 * for each number whether the notice went out; nobody has to wait for that, and no failure leaves here.
 */
export function tellStaff(instanceId: string, text: string, name: string = randomUUID()): Promise<boolean>[] {
  const staff = staffOf(instanceId)
  if (staff.size === 0) return []
  const line = lineOf(instanceId)
  unsent.set(instanceId, name, text)
  const accounts = accountsBehind(instanceId, staff)
  const told = [...staff.keys()].map(async key => {
    const account = (await accounts).get(key)
    // Another phone may have been paired meanwhile, whose customer it is not about.
    if (line !== lineOf(instanceId)) return false
    if (account) return tell({ instanceId, chatId: chatIdOf(account) }, text, `${name} ${key}`)
    console.error(`❌ O número ${staff.get(key)} não tem WhatsApp e não recebe avisos`)
    return false
  })
  void Promise.all(told).then(() => line === lineOf(instanceId) && unsent.delete(instanceId, name))
  return told
}

/** Asks the staff who get it. */
const NOTICE = 'aviso'

/** When each of the staff last got a notice or answered one, in milliseconds since 1970. */
const notices = new ChatMap<number>()

async function tell(to: ChatAddress, text: string, once: string): Promise<boolean> {
  // Who tries the assistant out at that moment still has its question to answer.
  const asks = (awaited(to) && askerOf(to)) ?? NOTICE
  try {
    notices.set(to, now())
    const manner = { once, asks, evenIfTakenOver: true, isNews: false, isAnswer: false }
    return await chat(to.instanceId, to.chatId).say(text, manner)
  } catch (error) {
    console.error(`❌ O aviso para ${to.chatId} não foi enviado:`, error)
    return false
  }
}

const PATIENCE_MS = 10 * MINUTE_MS

/**
 * Whether one of the staff answers a notice with a message, or goes on with his answer. All else that they write is a
 * customer's: they try things out.
 */
export function answersNotice({ msg, ...chat }: ChatAddress & { msg: WaMessage }): boolean {
  if (msg.key.fromMe || !isStaff(chat)) return false
  const isLatest = isAsked(chat, NOTICE) && now() - notices.get(chat)! < PATIENCE_MS
  const isAnswer = isLatest || isNotice(quotedIn(msg) ?? '')
  if (isAnswer) notices.set(chat, now())
  return isAnswer
}
