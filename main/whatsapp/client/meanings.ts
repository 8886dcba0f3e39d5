import type { ReachoutTimelockState } from 'baileys'
import type { CloseReason, Closing, Limit } from '../../../shared/whatsapp.ts'

/** The codes with which WhatsApp does not take a message for now. Every other one refuses the message itself. */
export const refusals = {
  tooFast: '429',
  /** The account may not write to this customer: to none that is new to it, as a rule. */
  limited: '463',
}

/** What the codes mean that a session ends with. With every other code the line is lost. */
const reasons: Record<number, CloseReason> = {
  401: 'loggedOut',
  402: 'suspended',
  403: 'banned',
  405: 'outdated',
  406: 'banned',
  409: 'unsupported',
  411: 'unsupported',
  440: 'usedElsewhere',
  515: 'restart',
}

/** The client's words where nobody has scanned a code; the error's number is that of a lost line. */
const UNSCANNED = 'QR refs attempts ended'

/** The length of a ban that does not say how long it lasts. */
const AN_HOUR_S = 3600

interface Failure extends Error {
  output?: { statusCode?: number }
  /** The server's own words: a ban says in how many seconds it ends. */
  data?: { expire?: string }
}

export function closingOf(error: Failure | undefined): Closing {
  const code = error?.output?.statusCode ?? 0
  const reason = error?.message === UNSCANNED ? 'unscanned' : (reasons[code] ?? 'lost')
  if (reason !== 'suspended') return { reason, error }
  const seconds = Number(error?.data?.expire) || AN_HOUR_S
  return { reason, error, until: Date.now() + seconds * 1000 }
}

export const limitFrom = ({ isActive = false, timeEnforcementEnds }: ReachoutTimelockState): Limit => ({
  isActive,
  until: timeEnforcementEnds?.getTime(),
})
