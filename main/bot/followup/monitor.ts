import type { FollowUpRecord } from '../../../shared/followups.ts'
import { numberOf } from '../../../shared/phone-numbers.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { DAY_MS } from '../../../shared/units.ts'
import { byThisComputer } from '../../clock.ts'
import { settings } from '../../state.ts'
import { delay, inBackground, inRounds } from '../../timing.ts'
import { extractPhoneNumber } from '../../whatsapp/client/index.ts'
import { phoneOf } from '../../whatsapp/status.ts'
import { type ChatAddress, isExpected, lineOf, silentSince, waitsUntil } from '../chat/index.ts'
import { asCalled, tellStaff } from '../notices/index.ts'
import { hasOptedOut } from '../util/index.ts'
import { afterMinute, type Circumstances } from './next-step.ts'
import { followUps } from './records.ts'
import { sendStep } from './sending.ts'
import { textsOf } from './texts.ts'
import { isDeclined } from './writing.ts'

const INTERVALO_VERIFICACAO_MS = 60_000
const BATCH_SIZE = 5
const DELAY_ENTRE_LOTES_MS = 1000

type Minute = ReturnType<typeof afterMinute>

/** Finds out whether a customer has an appointment of which his chat knows nothing. */
type HasAppointment = (customer: ChatAddress) => Promise<boolean>

/** Reminds an account's silent customers of the shop, until the function that comes back is called. */
export const startFollowUps = (instanceId: string, hasAppointment: HasAppointment): (() => void) =>
  inRounds('[FOLLOW-UP] Verificação', INTERVALO_VERIFICACAO_MS, () => serve(instanceId, hasAppointment))

async function serve(instanceId: string, hasAppointment: HasAppointment): Promise<void> {
  const record = settings.get(instanceId)
  if (!record || record.FOLLOW_UP === 'desabilitada' || !lineOf(instanceId).isUpToDate) return
  const known = followUps.read(instanceId)
  const { records, entered, due } = afterMinute(known, record, new Date(), circumstancesOf(instanceId))
  // What cannot be stored would be sent again and again.
  if (!followUps.write(instanceId, records, { soon: due.length === 0 })) return
  inBackground('[FOLLOW-UP] Avisos', () => announce(instanceId, record, entered))
  await sendSteps(instanceId, due, hasAppointment)
}

/** A shop that is closed over a long weekend still reminds its customers; one that comes back after weeks does not. */
const MOST_LATE_MS = 3 * DAY_MS

function circumstancesOf(instanceId: string): Circumstances {
  const phone = phoneOf(instanceId)
  const chatOf = ({ numero }: FollowUpRecord) => ({ instanceId, chatId: numero })
  return {
    wroteAt: record => byThisComputer(silentSince(chatOf(record))),
    isServed: record => isExpected(record.numero),
    /** Who has written to another phone does not know this one. */
    rests: ({ user, numero, instanceId: origin }) =>
      (extractPhoneNumber(user?.id) ?? phone) !== phone ||
      hasOptedOut(instanceId, numero) ||
      // A record may have come with another account's backup: what that one has switched off stays off.
      settings.get(origin)?.FOLLOW_UP === 'desabilitada',
    isDropped: (record, dueAt, step) =>
      dueAt < Math.max(Date.now() - MOST_LATE_MS, byThisComputer(waitsUntil(chatOf(record)))) ||
      (step !== undefined && isDeclined(instanceId, step)),
  }
}

/** One after another: after a night's sleep there may be hundreds. */
async function announce(instanceId: string, { FUNIL_FOLLOWUP }: InstanceSettings, entered: Minute['entered']) {
  for (const { record, minutes } of entered) {
    const { nome, numero } = record
    console.log(
      `[FOLLOW-UP] ✅ Cliente ${nome} (${numberOf(numero)}) entrou no funil após ${minutes} minutos de inatividade`,
    )
    const news = textsOf(instanceId).hasEntered(asCalled({ instanceId, chatId: numero, chatName: nome }), minutes)
    if (FUNIL_FOLLOWUP === 'habilitada') await Promise.all(tellStaff(instanceId, news))
  }
}

async function sendSteps(instanceId: string, due: Minute['due'], hasAppointment: HasAppointment): Promise<void> {
  for (const [index, { record, step }] of due.entries()) {
    if (index > 0 && index % BATCH_SIZE === 0) await delay(DELAY_ENTRE_LOTES_MS)
    // The next minute takes him off the list.
    if (await hasAppointment({ instanceId, chatId: record.numero })) continue
    if (!(await sendStep(instanceId, record, step))) return
  }
}
