import { type CampaignRecord, pendingNumbers } from '../../../shared/campaigns.ts'
import { formatarTempo, restAfter } from '../../../shared/pacing.ts'
import { chatIdOf } from '../../../shared/phone-numbers.ts'
import { MessageRefused } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import { limitOf, phoneOf } from '../../whatsapp/status.ts'
import { isInTheMiddle, type Line, lineOf } from '../chat/index.ts'
import { recognize } from '../numbers/index.ts'
import { hasOptedOut } from '../util/index.ts'
import { isEarly, numbersLeft, verificarSeCampanhaDeveExecutar } from './due.ts'
import { hasContent, sendTo } from './message.ts'
import { stopAfterRefusals } from './stops.ts'
import { campaigns, fromPhone, getCampanhaById, showCampaigns, updateCampanha } from './store.ts'
import { isStranger, learnLock, putOffUntil, strangerReached, strangersWaitUntil } from './strangers.ts'

/** An account for as long as it is paired. */
interface Account {
  instanceId: string
  line: Line
}

/** Sends the campaigns that are due, one after another: side by side they would go out twice as fast as is careful. */
export async function sendDueCampaigns(account: Account): Promise<void> {
  const { instanceId, line } = account
  for (const { id, status } of campaigns.read(instanceId)) {
    // The end of the application or of a pairing has cut it off: it goes on from where it was.
    if (status === 'em execução') finish(instanceId, id)
    const campaign = getCampanhaById(instanceId, id)
    if (campaign && line.session && maySend(account) && isDue(instanceId, campaign)) await run(account, campaign)
  }
}

const isPaired = ({ instanceId, line }: Account): boolean => lineOf(instanceId) === line

/** The owner wants campaigns to go out, and WhatsApp does not mind. */
const maySend = (account: Account): boolean =>
  isPaired(account) &&
  Boolean(settings.get(account.instanceId)?.DISPARO_INTELIGENTE_ATIVO) &&
  !limitOf(account.instanceId)

/** Campaigns without content that the log has been told of; an edited one is another record. */
const complained = new WeakSet<CampaignRecord>()

function isDue(instanceId: string, campaign: CampaignRecord): boolean {
  const { telefone = phoneOf(instanceId) } = campaign
  if (campaign.instanceId !== instanceId || telefone !== phoneOf(instanceId)) return false
  if (!verificarSeCampanhaDeveExecutar(campaign, new Date())) return false
  if (hasContent(instanceId, campaign)) return true
  if (!complained.has(campaign))
    console.error(`❌ [CAMPANHA] ${campaign.id} não tem texto, nem um arquivo que se envie`)
  complained.add(campaign)
  return false
}

async function run(account: Account, { id, modoConservador }: CampaignRecord): Promise<void> {
  const { instanceId } = account
  console.log(`📣 [CAMPANHA] ${id} começa`)
  // Without careful pacing, pauses are counted from the begin of each run.
  const counters = modoConservador ? {} : { mensagensNoCiclo: 0 }
  const begins = { ...counters, ...fromPhone(instanceId), status: 'em execução' as const, esperaAte: undefined }
  updateCampanha(instanceId, id, () => begins, { soon: true })
  showCampaigns(instanceId)
  try {
    await sendToAll(account, id)
  } catch (error) {
    console.error(`❌ [CAMPANHA] ${id} para aqui e continua mais tarde:`, (error as Error).message)
  }
  learnLock(instanceId)
  // Otherwise the next account to be paired may be sending it already.
  if (isPaired(account)) finish(instanceId, id)
}

/** The campaign as it stands now, or nothing once it is to send no more: its owner may have put it off, or deleted it. */
function stillWanted(account: Account, id: number): CampaignRecord | undefined {
  const campaign = maySend(account) ? getCampanhaById(account.instanceId, id) : undefined
  return campaign?.status === 'em execução' && !isEarly(campaign, new Date()) ? campaign : undefined
}

/** Each number is chosen from the campaign as it stands then. */
async function sendToAll(account: Account, id: number): Promise<void> {
  const { instanceId } = account
  for (;;) {
    const campaign = stillWanted(account, id)
    const left = campaign ? numbersLeft(instanceId, campaign) : []
    if (!campaign || left.length === 0) return
    const number = nextOf(instanceId, left)
    if (!number && putOffUntil(instanceId, campaign)) return
    await rest(account, id, number ? await sendNext(instanceId, campaign, number, left.length - 1) : LOOK_MS)
  }
}

/** Who is in the middle of something comes after the others. Nobody where all have to wait. */
function nextOf(instanceId: string, left: string[]): string | undefined {
  const isHeldUp = strangersWaitUntil(instanceId) !== undefined
  const mayGet = (number: string) => !isBusy(instanceId, number) && !(isHeldUp && isStranger(instanceId, number))
  return left.find(mayGet)
}

const isBusy = (instanceId: string, number: string): boolean => isInTheMiddle({ instanceId, chatId: chatIdOf(number) })

/** Gives for how many milliseconds the campaign rests then. */
async function sendNext(
  instanceId: string,
  campaign: CampaignRecord,
  number: string,
  othersLeft: number,
): Promise<number> {
  const { id } = campaign
  await recognize({ instanceId, chatId: chatIdOf(number) })
  if (hasOptedOut(instanceId, number) || isBusy(instanceId, number)) return 0
  const isNew = isStranger(instanceId, number)
  const isReached = await reaches(instanceId, campaign, number)
  if (isReached && isNew) strangerReached(instanceId)
  const { counters, milliseconds } = restAfter(campaign, othersLeft === 0)
  updateCampanha(instanceId, id, current => ({ ...counters, ...handled(current, number, isReached) }), { soon: true })
  stopAfterRefusals(instanceId, id)
  console.log(`📣 [CAMPANHA] ${id}: faltam ${othersLeft}; espera de ${formatarTempo(milliseconds)}`)
  return milliseconds
}

function handled(campaign: CampaignRecord, number: string, isReached: boolean): Partial<CampaignRecord> {
  const { numerosDisparado = [], numerosRecusados = [] } = campaign
  return {
    numerosDisparado: [...numerosDisparado, number],
    numerosRecusados: isReached ? numerosRecusados : [...numerosRecusados, number],
  }
}

const LOOK_MS = 5_000

/** Ends early for a campaign that is stopped: a pause of 20 minutes would show it as running, and hold up the next one. */
async function rest(account: Account, id: number, milliseconds: number): Promise<void> {
  for (let left = milliseconds; left > 0 && stillWanted(account, id); left -= LOOK_MS) {
    await delay(Math.min(left, LOOK_MS))
  }
}

/** Whether WhatsApp has taken the campaign for a number. Whom it refuses for himself holds up nobody else. */
async function reaches(instanceId: string, campaign: CampaignRecord, number: string): Promise<boolean> {
  try {
    await sendTo(instanceId, campaign, number)
    return true
  } catch (error) {
    if (!(error instanceof MessageRefused) || error.limit) throw error
    console.error(`❌ [CAMPANHA] ${number} não recebe ${campaign.id}:`, error.message)
    return false
  }
}

/** Leaves a campaign waiting for the rest of its numbers, or concluded where none is left. */
function finish(instanceId: string, id: number): void {
  const outcomeOf = (campaign: CampaignRecord): Partial<CampaignRecord> => {
    const { numerosDisparado = [], numerosBloqueados = [], status } = campaign
    if (numbersLeft(instanceId, campaign).length > 0) {
      return { status: status === 'pausado' ? status : 'em aguardo', esperaAte: putOffUntil(instanceId, campaign) }
    }
    const blocked = pendingNumbers(campaign)
    return {
      status: 'concluido',
      numerosDisparado: [...numerosDisparado, ...blocked],
      numerosBloqueados: [...numerosBloqueados, ...blocked],
    }
  }
  updateCampanha(instanceId, id, outcomeOf, { soon: true })
  console.log(`📣 [CAMPANHA] ${id}: ${getCampanhaById(instanceId, id)?.status ?? 'excluída'}`)
  showCampaigns(instanceId)
}
