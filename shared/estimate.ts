import { type CampaignRecord, pendingNumbers } from './campaigns.ts'
import { type Paced, restAfter, withPauses } from './pacing.ts'
import { DAY_MS } from './units.ts'

/** The typing that each customer sees first. */
const TYPING_MS = 2000

const middle = (min: number, max: number): number => (min + max) / 2

/** How many milliseconds a campaign takes, as a rule, to reach so many more numbers and rest. */
export function estimateCampaignDuration(campaign: Paced, count: number): number {
  const { porDia } = campaign
  const days = porDia ? Math.max(0, Math.ceil(count / porDia) - 1) : 0
  const lastDay = count - days * (porDia ?? 0)
  return Math.max(durationOf(campaign, count), days * DAY_MS + durationOf(campaign, lastDay))
}

function durationOf(campaign: Paced, count: number): number {
  let duration = 0
  let paced = withPauses(campaign)
  for (let left = count; left > 0; left--) {
    const { counters, milliseconds } = restAfter(paced, left === 1, middle)
    paced = { ...paced, ...counters }
    duration += TYPING_MS + milliseconds
  }
  return duration
}

export interface Outlook {
  /** When the campaign will begin or go on, in milliseconds since 1970. */
  at: number
  /** The campaign that it waits for until then: an account sends them one after another. */
  after?: CampaignRecord
}

/**
 * What one of an account's campaigns has to expect, as far as its owner lets all of them go out and WhatsApp does from this
 * time on.
 */
export function outlookOf(campaign: CampaignRecord, all: readonly CampaignRecord[], from: number): Outlook {
  const startOf = ({ dataHoraInicio, esperaAte = 0 }: CampaignRecord) =>
    Math.max(from, esperaAte, Date.parse(dataHoraInicio) || 0)
  const endOf = (at: number, one: CampaignRecord) => at + estimateCampaignDuration(one, pendingNumbers(one).length)
  const { telefone } = campaign
  const hasSamePhone = (other: CampaignRecord) => !telefone || !other.telefone || other.telefone === telefone
  const running = all.find(({ status }) => status === 'em execução')
  let waiting = all.filter(one => (one.status ?? 'em aguardo') === 'em aguardo' && hasSamePhone(one))
  let after = running
  let at = running ? endOf(from, running) : from
  while (waiting.includes(campaign)) {
    const next = nextOf(waiting, at)
    const isDelayed = startOf(campaign) < at
    if (!next || next === campaign) return isDelayed ? { at, after } : { at: startOf(campaign) }
    at = endOf(Math.max(at, startOf(next)), next)
    after = next
    waiting = waiting.filter(one => one !== next)
  }
  return { at: from }

  /** What is due comes in the order of the list, which goes on behind the campaign before; else what is due first. */
  function nextOf(waiting: CampaignRecord[], at: number): CampaignRecord | undefined {
    const due = waiting.filter(one => startOf(one) <= at)
    const place = after ? all.indexOf(after) : -1
    const [first] = waiting.toSorted((one, other) => startOf(one) - startOf(other))
    return due.find(one => all.indexOf(one) > place) ?? due[0] ?? first
  }
}
