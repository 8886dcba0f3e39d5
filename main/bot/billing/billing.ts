import type { InstanceSettings } from '../../../shared/settings.ts'
import { HOUR_MS } from '../../../shared/units.ts'
import { reportBillingKey } from '../../whatsapp/status.ts'
import { ResumableMap } from '../chat/index.ts'
import { dialogue, type Outcome } from '../dialogue/index.ts'
import { wordsBefore } from '../flows/index.ts'
import { matchWithAIASAAS } from '../llm/index.ts'
import { gistOf } from '../media/index.ts'
import { callStaff } from '../notices/index.ts'
import { saysWord, type Turn, wishStage } from '../turn.ts'
import { documentIn, hasLongNumber } from './document.ts'
import { onTheWay, sendInvoices } from './invoices.ts'
import { customersWith, isKeyRefused } from './service.ts'
import { textsOf } from './texts.ts'

type Billing =
  /** Whoever is to name the document under which the shop has registered him. */
  | { etapa: 'documento'; isAskedAgain?: boolean }
  /** Whose invoices could not be had: he need not name it again. */
  | { etapa: 'nova-tentativa'; document: string }

/** What a customer wants here, for the model that looks for his other wishes. */
const INVOICES = 'a segunda via das faturas dele'

const ClienteNoAsaasMap = new ResumableMap<Billing>('cobranca')

const assistant = dialogue<Billing>({
  chats: ClienteNoAsaasMap,
  steps: {
    documento: {
      expects: {
        tells: 'qual é o CPF ou o CNPJ dele',
        form: 'os dígitos dele',
        or: { DEPOIS: 'ele ainda vai procurar o número', PERGUNTA: 'ele pergunta alguma coisa' },
      },
      async takes({ is, value }, turn, { isAskedAgain }) {
        const texts = textsOf(turn.instanceId)
        const document = documentIn(value)
        if (document) return lookUp(turn, document)
        if (value === 'DEPOIS') return { next: { etapa: 'documento' }, says: texts.takeYourTime, leavesAlone: true }
        if (value === 'PERGUNTA') {
          turn.lastly = () => assistant.begins(turn, { next: { etapa: 'documento' }, says: texts.documentAgain })
          return undefined
        }
        if (is === 'no') {
          const owes = await callStaff(turn, texts.hasNoDocument)
          return { next: 'end', says: owes ? texts.withoutDocument : texts.anotherTime, owes }
        }
        // Without a model everything else comes here, too.
        if (isAskedAgain && !hasLongNumber(turn.typedText)) return undefined
        return { next: { etapa: 'documento', isAskedAgain: true }, says: texts.noDocument }
      },
    },
    'nova-tentativa': async () => undefined,
  },
  async inAnyStage(turn, progress) {
    // Also in a picture, and after other things have been said.
    const document = documentIn(await gistOf(turn))
    if (document) return lookUp(turn, document)
    return saysWord(turn, turn.settings.INTENCAO_ASAAS) ? start(turn, progress) : undefined
  },
  farewell: async ({ instanceId }) => textsOf(instanceId).anotherTime,
  afterFailure: progress => ({ next: progress }),
  patienceMs: HOUR_MS,
  isOptional: true,
  evenIfTakenOver: true,
  isMeantBy: async turn => documentIn(await gistOf(turn)) !== undefined,
  isOn: ({ ASAAS }) => ASAAS === true,
})

/** Asks for the document, unless the customer has named it, now or before. */
async function start(turn: Turn, before?: Billing): Promise<Outcome<Billing>> {
  const document = documentIn(turn.typedText) ?? (before?.etapa === 'nova-tentativa' ? before.document : undefined)
  if (document) return lookUp(turn, document)
  return { next: { etapa: 'documento' }, says: textsOf(turn.instanceId).whichDocument }
}

async function lookUp(turn: Turn, document: string): Promise<Outcome<Billing>> {
  const { instanceId, settings } = turn
  const texts = textsOf(instanceId)
  console.log('🧾 Documento recebido:', document)
  await turn.say(texts.checking, onTheWay)
  try {
    const [first, ...others] = await customersWith(settings.ASAAS_KEY, document)
    reportBillingKey(instanceId, settings.ASAAS_KEY, false)
    if (!first) return { next: { etapa: 'documento' }, says: texts.notFound }
    await sendInvoices(turn, [first, ...others])
    return { next: 'end', served: INVOICES }
  } catch (error) {
    console.error('❌ As faturas não foram consultadas:', error)
    if (!isKeyRefused(error)) {
      return { next: { etapa: 'nova-tentativa', document }, says: texts.askAgainLater(settings) }
    }
    reportBillingKey(instanceId, settings.ASAAS_KEY, true)
    const owes = await callStaff(turn, texts.refusedKey)
    return { next: 'end', says: owes ? texts.leftToStaff : texts.unavailable, owes }
  }
}

const isOn = ({ ASAAS, INTENCAO_ASAAS }: InstanceSettings): boolean => ASAAS === true && INTENCAO_ASAAS !== ''

/** Looks up what a customer has to pay, and sends him what he needs for it. */
export const billing = wishStage(isOn, asksForInvoices, async turn => {
  const before = ClienteNoAsaasMap.get(turn)
  console.log(`🧾 ${turn.chatId} pede as suas faturas`)
  turn.lastly = async () => assistant.begins(turn, await start(turn, before))
  return INVOICES
})

async function asksForInvoices(turn: Turn): Promise<true | undefined> {
  const { instanceId, text, settings } = turn
  const { INTENCAO_ASAAS, INTENCAO_ASAAS_COM_IA } = settings
  if (!text) return undefined
  if (INTENCAO_ASAAS_COM_IA !== true) return saysWord(turn, INTENCAO_ASAAS) || undefined
  // Who has come here by mistake and speaks of something else is not led back.
  if (ClienteNoAsaasMap.get(turn)?.etapa === 'documento') return undefined
  const option = await matchWithAIASAAS({
    message: text,
    before: wordsBefore(turn),
    prompts: [INTENCAO_ASAAS],
    instanceId,
  })
  return option === undefined ? undefined : true
}
