import type { FollowUpRecord } from '../../../shared/followups.ts'
import { numberOf } from '../../../shared/phone-numbers.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import { delay, inBackground } from '../../timing.ts'
import { extractPhoneNumber } from '../../whatsapp/client/index.ts'
import { phoneOf } from '../../whatsapp/notices.ts'
import { lineOf, silentSince } from '../chat/index.ts'
import { customerNamed, tellStaff } from '../notices/index.ts'
import { afterMinute } from './next-step.ts'
import { followUps } from './records.ts'
import { sendStep } from './sending.ts'

const INTERVALO_VERIFICACAO_MS = 60_000
const BATCH_SIZE = 5
const DELAY_ENTRE_LOTES_MS = 1000

type Minute = ReturnType<typeof afterMinute>

/** The accounts that are paired; the one whose connection opened last is served. */
const accounts = new Set<string>()
let timer: NodeJS.Timeout | undefined

/** Reminds an account's silent customers of the shop, until the function that comes back is called. */
export function startFollowUps(instanceId: string): () => void {
  accounts.add(instanceId)
  timer ??= setInterval(() => inBackground('[FOLLOW-UP] Verificação', serveLatest), INTERVALO_VERIFICACAO_MS)
  return () => {
    accounts.delete(instanceId)
    if (accounts.size > 0) return
    clearInterval(timer)
    timer = undefined
  }
}

/** Accounts whose last minute is still at work. */
const busy = new Set<string>()

async function serveLatest(): Promise<void> {
  const instanceId = [...accounts].reduce((one, next) => (lineOf(next).openedAt < lineOf(one).openedAt ? one : next))
  const instance = settings.get(instanceId)
  if (!instance || instance.FOLLOW_UP === 'desabilitada' || !lineOf(instanceId).isUpToDate || busy.has(instanceId))
    return
  busy.add(instanceId)
  await serve(instanceId, instance).finally(() => busy.delete(instanceId))
}

async function serve(instanceId: string, instance: InstanceSettings): Promise<void> {
  const latestMessage = (chatId: string) => silentSince({ instanceId, chatId })
  const phone = phoneOf(instanceId)
  /** Who has written to another phone does not know this one. */
  const rests = ({ user }: FollowUpRecord) => (extractPhoneNumber(user?.id) ?? phone) !== phone
  const known = followUps.read(instanceId)
  const { records, entered, due } = afterMinute(known, instance, new Date(), latestMessage, rests)
  // What cannot be stored would be sent again and again.
  if (!followUps.write(instanceId, records, { soon: due.length === 0 })) return
  inBackground('[FOLLOW-UP] Avisos', () => announce(instanceId, instance, entered))
  await sendSteps(instanceId, due.filter(isWanted))
}

/** A record may have come with another account's backup: what that one has switched off stays off. */
const isWanted = ({ record }: Minute['due'][number]): boolean =>
  settings.get(record.instanceId)?.FOLLOW_UP !== 'desabilitada'

/** One after another: after a night's sleep there may be hundreds. */
async function announce(instanceId: string, { FUNIL_FOLLOWUP }: InstanceSettings, entered: Minute['entered']) {
  for (const { record, minutes } of entered) {
    const { nome, numero } = record
    const silence = `${minutes} minutos de inatividade`
    console.log(`[FOLLOW-UP] ✅ Cliente ${nome} (${numberOf(numero)}) entrou no funil após ${silence}`)
    const news = `${customerNamed(nome, numero)} entrou no funil de follow-up após ${silence}.`
    if (FUNIL_FOLLOWUP === 'habilitada') await Promise.all(tellStaff(instanceId, news))
  }
}

async function sendSteps(instanceId: string, due: Minute['due']): Promise<void> {
  for (const [index, { record, step }] of due.entries()) {
    if (index > 0 && index % BATCH_SIZE === 0) await delay(DELAY_ENTRE_LOTES_MS)
    if ((await sendStep(instanceId, record, step)) === 'stop') return
  }
}
