import { HOUR_MS } from '../../../shared/units.ts'
import { settings } from '../../state.ts'
import { ChatMap } from '../chat/index.ts'
import { awaited, dialogue, type Outcome } from '../dialogue/index.ts'
import { matchWithAIASAAS } from '../llm/index.ts'
import { tellStaff } from '../notices/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { isWord } from '../util/index.ts'
import { documentIn, hasLongNumber } from './document.ts'
import { sendInvoices } from './invoices.ts'
import { customersWith, isKeyRefused } from './service.ts'
import { askAgainLater, refusedKey, texts } from './texts.ts'

/** Whoever is to name the document under which the shop has registered him. */
type Billing =
  /** With `isAskedAgain`, the last message held no document, and the customer was asked again. */
  | { etapa: 'documento'; isAskedAgain?: boolean }
  /**
   * He may come back until then, in milliseconds since 1970: with the document that he is looking for, or for another try
   * with the one that he has named.
   */
  | { etapa: 'procura'; until: number; document?: string }

const PATIENCE_MS = HOUR_MS

const ClienteNoAsaasMap = new ChatMap<Billing>()

/** What those have written who have just left the dialogue. */
const leaving = new WeakSet<Turn['heard']>()

const assistant = dialogue<Billing>({
  chats: ClienteNoAsaasMap,
  steps: {
    async documento(turn, { isAskedAgain }) {
      const document = documentIn(turn.question)
      if (document) return lookUp(turn, document)
      const speaksOfElse = isAskedAgain && !hasLongNumber(turn.question)
      if (!speaksOfElse) return { next: { etapa: 'documento', isAskedAgain: true }, says: texts.noDocument }
      // He may have come here by mistake, and is not led back by the same message.
      leaving.add(turn.heard)
      ClienteNoAsaasMap.set(turn, mayComeBack())
      return undefined
    },

    async procura(turn, { until }) {
      // Another dialogue may have asked for the same number.
      const document = Date.now() < until && !awaited(turn) && documentIn(turn.question)
      return document ? lookUp(turn, document) : undefined
    },
  },
  afterFailure: progress => ({ next: progress }),
  isOptional: true,
  evenIfTakenOver: true,
  isMeantBy: ({ question }) => documentIn(question) !== undefined,
  isOn: ({ ASAAS }) => ASAAS === true,
})

const mayComeBack = (document?: string): Billing => ({ etapa: 'procura', until: Date.now() + PATIENCE_MS, document })

async function lookUp(turn: Turn, document: string): Promise<Outcome<Billing>> {
  console.log('🧾 Documento recebido:', document)
  await turn.say(texts.checking, { evenIfTakenOver: true })
  const instance = settings.get(turn.instanceId)!
  try {
    const [first, ...others] = await customersWith(instance.ASAAS_KEY, document)
    if (!first) return { next: { etapa: 'documento' }, says: texts.notFound }
    await sendInvoices(turn, [first, ...others])
    return { next: 'end' }
  } catch (error) {
    console.error('❌ As faturas não foram consultadas:', error)
    if (!isKeyRefused(error)) return { next: mayComeBack(document), says: askAgainLater(instance) }
    tellStaff(turn.instanceId, refusedKey(turn))
    return { next: 'end', says: texts.unavailable }
  }
}

/** Looks up what a customer has to pay, and sends him what he needs for it. */
export const billing: Stage = async turn => {
  // Nobody is led out of another dialogue.
  if (turn.settings.ASAAS !== true || leaving.has(turn.heard) || awaited(turn)) return false
  const before = ClienteNoAsaasMap.get(turn)
  if (!(await asksForInvoices(turn))) return false
  console.log(`🧾 ${turn.chatId} pede as suas faturas`)
  const document = before?.etapa === 'procura' && Date.now() < before.until && before.document
  const asks: Outcome<Billing> = { next: { etapa: 'documento' }, says: texts.whichDocument }
  turn.lastly = async () => assistant.begins(turn, document ? await lookUp(turn, document) : asks)
  return 'a segunda via das faturas dele'
}

async function asksForInvoices({ instanceId, AI_SELECTED, text }: Turn): Promise<boolean> {
  const { INTENCAO_ASAAS, INTENCAO_ASAAS_COM_IA } = settings.get(instanceId)!
  if (!INTENCAO_ASAAS) return false
  if (INTENCAO_ASAAS_COM_IA !== true) return isWord(text, INTENCAO_ASAAS)
  const option = await matchWithAIASAAS({ message: text, prompts: [INTENCAO_ASAAS], instanceId, AI_SELECTED })
  return option !== undefined
}
