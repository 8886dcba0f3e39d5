import type { FollowUpRecord } from '../../../shared/followups.ts'
import { numberOf } from '../../../shared/phone-numbers.ts'
import type { FollowUpStep, InstanceSettings } from '../../../shared/settings.ts'
import { byThisComputer } from '../../clock.ts'
import { settings } from '../../state.ts'
import { delay, inBackground, inRounds } from '../../timing.ts'
import { isHeldForAnswer, isOurTurn, lineOf, silentSince } from '../chat/index.ts'
import { asCalled, tellStaff } from '../notices/index.ts'
import { convertToISODate, reasonToIgnore } from '../util/index.ts'
import { afterMinute } from './next-step.ts'
import { followUps, isWaitedFor } from './records.ts'
import { sendStep } from './sending.ts'
import { textsOf } from './texts.ts'

const INTERVALO_VERIFICACAO_MS = 60_000
const BATCH_SIZE = 5
const DELAY_ENTRE_LOTES_MS = 1000

/** Reminds an account's silent customers of the shop, until the function that comes back is called. */
export const startFollowUps = (instanceId: string): (() => void) =>
  inRounds('[FOLLOW-UP] Erro no ciclo de verificação', INTERVALO_VERIFICACAO_MS, async () => {
    const account = settings.get(instanceId)
    if (account?.FOLLOW_UP !== 'habilitada' || !lineOf(instanceId).isRead) return
    await sendSteps(instanceId, passMinute(instanceId, account))
  })

/** The customers with the steps that they are to get now. */
type Due = { record: FollowUpRecord; step: FollowUpStep }[]

function passMinute(instanceId: string, account: InstanceSettings): Due {
  const due: Due = []
  const before = followUps.read(instanceId)
  const after = before.map(old => {
    if (!isWaitedFor(old) || isBusy(instanceId, old) || reasonToIgnore(instanceId, old.numero)) return old
    const { changes, enteredAfter, due: step } = afterMinute(old, account, silenceOf(instanceId, old))
    const record = changes ? { ...old, ...changes } : old
    if (enteredAfter !== undefined) announce(instanceId, record, enteredAfter)
    if (step) due.push({ record, step })
    return record
  })
  if (after.some((record, place) => record !== before[place])) followUps.write(instanceId, after, { soon: true })
  return due
}

/** Whether a customer waits for the shop, or a dialogue for him. */
function isBusy(instanceId: string, { numero }: FollowUpRecord): boolean {
  const customer = { instanceId, chatId: numero }
  return isOurTurn(customer) || isHeldForAnswer(customer)
}

/** Silence counts from the last message, also from one beside a person, of which the record knows nothing. */
const silenceOf = (instanceId: string, { numero, data }: FollowUpRecord): number =>
  Date.now() - Math.max(convertToISODate(data).getTime(), byThisComputer(silentSince({ instanceId, chatId: numero })))

function announce(instanceId: string, { nome, numero }: FollowUpRecord, minutes: number): void {
  const customer = `${nome} (${numberOf(numero)})`
  console.log(`[FOLLOW-UP] ✅ Cliente ${customer} entrou no funil após ${minutes} minutos de inatividade`)
  if (settings.get(instanceId)!.FUNIL_FOLLOWUP !== 'habilitada') return
  const called = asCalled({ instanceId, chatId: numero, chatName: nome })
  inBackground('[FOLLOW-UP] Aviso', () => tellStaff(instanceId, textsOf(instanceId).hasEntered(called, minutes)))
}

/** Sends the steps that are due, one customer after another, with a pause after every few. */
async function sendSteps(instanceId: string, due: Due): Promise<void> {
  for (const [index, { record, step }] of due.entries()) {
    if (index > 0 && index % BATCH_SIZE === 0) await delay(DELAY_ENTRE_LOTES_MS)
    if (!(await sendStep(instanceId, record, step))) return
  }
}
