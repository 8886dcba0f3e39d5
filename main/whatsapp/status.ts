import { type ConnectionNews, type ConnectionStatus, channels } from '../../shared/channels.ts'
import { endOfKey } from '../../shared/engines.ts'
import { numberToCall } from '../../shared/phone-numbers.ts'
import type { AssistantTrouble } from '../../shared/troubles.ts'
import { DAY_MS } from '../../shared/units.ts'
import { type Closing, endsPairing, type Limit } from '../../shared/whatsapp.ts'
import { isPageOpen, type Page, sendIPCToFrontend } from '../shell/index.ts'
import { socketClients } from '../state.ts'
import { after } from '../timing.ts'

const MOST_REFUSED = 20
/** How long a limit holds for which WhatsApp names no end: the shortest that it is known to set. */
const USUAL_LIMIT_MS = DAY_MS

/** How an account's connection stands. */
interface State {
  status: ConnectionStatus
  /** Why it closed last. */
  closing?: Closing
  /** Set while WhatsApp keeps the account from writing to new customers. */
  limit?: Limit
  /** Why its assistant cannot answer. */
  assistant?: AssistantTrouble
  /** The chats whose latest answer WhatsApp refused: the newest of them. */
  refused: readonly string[]
  /** The addresses of flows whose systems did not take what they were sent last. */
  unreached: readonly string[]
  /** The accounts in whose calendar nobody can book. */
  closedCalendars: readonly string[]
  /** How the keys end that the billing service refuses. */
  refusedKeys: readonly string[]
  /** The chats in which somebody has lately tried to guess the password for campaigns. */
  guessers: readonly string[]
  /** The text of the code that pairs a phone. */
  code?: string
}

const states = new Map<string, State>()

const start: State = {
  status: 'close',
  refused: [],
  unreached: [],
  closedCalendars: [],
  refusedKeys: [],
  guessers: [],
}

function newsOf(instanceId: string, { status, closing, limit, refused, ...troubles }: State): ConnectionNews {
  const limited = limit && { reason: 'limited' as const, until: limit.until }
  const { reason, until } = (status === 'open' ? limited : closing) ?? {}
  const phone = status === 'open' ? phoneOf(instanceId) : undefined
  const { unreached, closedCalendars, refusedKeys, guessers } = troubles
  const numbers = { refused: refused.map(knownNumberOf), guessers: guessers.map(knownNumberOf) }
  return { instanceId, status, phone, reason, until, unreached, closedCalendars, refusedKeys, ...numbers }
}

/** The number of the phone that an account is paired with. Its address begins with it. */
export const phoneOf = (instanceId: string): string | undefined =>
  /^\d+/.exec(socketClients.get(instanceId)?.user?.id ?? '')?.[0]

const knownNumberOf = (chatId: string): string => numberToCall(chatId, '')

function change(instanceId: string, changes: Partial<State>): void {
  const state = { ...(states.get(instanceId) ?? start), ...changes }
  states.set(instanceId, state)
  sendIPCToFrontend(channels.STATUS_UPDATE, newsOf(instanceId, state))
}

export function reportStatus(instanceId: string, status: ConnectionStatus, closing?: Closing): void {
  // The codes that follow when a phone unlinks the application may run out before the owner has seen any.
  const isKnown = closing?.reason === 'unscanned' && states.get(instanceId)?.closing?.reason === 'loggedOut'
  if (closing && endsPairing(closing)) states.delete(instanceId)
  change(instanceId, { status, code: undefined, ...(closing && !isKnown && { closing }) })
}

export function reportLimit(instanceId: string, limit: Limit): void {
  change(instanceId, { limit: limit.isActive ? limit : undefined })
  if (!limit.isActive) return
  // WhatsApp tells of the end only where it finds the account online.
  after(limit.until ? limit.until - Date.now() : USUAL_LIMIT_MS, () => {
    if (states.get(instanceId)?.limit === limit) change(instanceId, { limit: undefined })
  })
}

/** What the latest request to the account's model has shown; nothing once a model has answered. */
export function reportAssistant(instanceId: string, assistant?: AssistantTrouble): void {
  if (states.get(instanceId)?.assistant !== assistant) change(instanceId, { assistant })
}

/** What keeps the account from writing to new customers now. */
export const limitOf = (instanceId: string): Limit | undefined => states.get(instanceId)?.limit

/** Why the account's connection closed last; nothing when it has never closed since the start. */
export const lastClosing = (instanceId: string): Closing | undefined => states.get(instanceId)?.closing

/** An answer that WhatsApp refused is the owner's to give, until the customer gets one again. */
export function reportRefusal(instanceId: string, chatId: string, isRefused: boolean): void {
  const { refused } = states.get(instanceId) ?? start
  if (!isRefused && !refused.includes(chatId)) return
  const others = refused.filter(other => other !== chatId)
  change(instanceId, { refused: isRefused ? [...others, chatId].slice(-MOST_REFUSED) : others })
}

/** What the system behind a flow does not take is lost, and with it the answer to a customer. */
export const reportSystem = (instanceId: string, webhookUrl: string, isReached: boolean): void =>
  list(instanceId, 'unreached', webhookUrl, !isReached)

/** While a calendar is closed, customers are left to the shop's people. */
export const reportCalendar = (instanceId: string, account: string, isOpen: boolean): void =>
  list(instanceId, 'closedCalendars', account, !isOpen)

/** While the billing service refuses the shop's key, nobody gets his invoices. */
export const reportBillingKey = (instanceId: string, key: string, isRefused: boolean): void =>
  list(instanceId, 'refusedKeys', endOfKey(key), isRefused)

/** Somebody has tried to guess the password for campaigns. The owner reads it for a day. */
export function reportGuesser(instanceId: string, chatId: string): void {
  list(instanceId, 'guessers', chatId, true)
  after(DAY_MS, () => list(instanceId, 'guessers', chatId, false))
}

/** Puts an entry on one of an account's lists, or takes it off. */
function list(
  instanceId: string,
  name: 'unreached' | 'closedCalendars' | 'refusedKeys' | 'guessers',
  entry: string,
  isOn: boolean,
): void {
  const entries = (states.get(instanceId) ?? start)[name]
  if (entries.includes(entry) === isOn) return
  const others = entries.filter(other => other !== entry)
  change(instanceId, { [name]: isOn ? [...others, entry] : others })
}

export async function reportQrCode(instanceId: string, code: string): Promise<void> {
  const state = states.get(instanceId)
  if (state) state.code = code
  if (isPageOpen()) await showQrCode(instanceId, sendIPCToFrontend)
}

/** Draws the newest code, unless the connection changes meanwhile. */
async function showQrCode(instanceId: string, tell: Page['send']): Promise<void> {
  const code = states.get(instanceId)?.code
  if (!code) return
  const { default: qrcode } = await import('qrcode')
  const qrCodeBase64 = await qrcode.toDataURL(code)
  if (states.get(instanceId)?.code === code) tell(channels.START_WHATS, { qrCodeBase64, instanceId })
}

export function reportEnd(instanceId: string): void {
  if (states.delete(instanceId)) sendIPCToFrontend(channels.STATUS_UPDATE, newsOf(instanceId, start))
}

/** How the connection of each account stands. */
export const allNews = (): ConnectionNews[] => [...states].map(([instanceId, state]) => newsOf(instanceId, state))

/** Tells a page that has just loaded what it missed. */
export async function catchUp(page: Page): Promise<void> {
  for (const news of allNews()) page.send(channels.STATUS_UPDATE, news)
  for (const instanceId of states.keys()) await showQrCode(instanceId, page.send)
}
