import * as v from 'valibot'
import type { Feed } from '../../../shared/feeds.ts'
import { config } from '../../config.ts'
import { readWhole } from '../util/index.ts'

/** What the service calls its requests for each feed, and the feed's token in them. */
const names = {
  reminders: {
    token: 'reminderToken',
    newToken: 'genreminderToken',
    waiting: 'getReminders',
    delivered: 'updateReminder',
    key: 'tavrelToken',
  },
  orders: {
    token: 'FoodToken',
    newToken: 'genFoodToken',
    waiting: 'getFoodNotifications',
    delivered: 'updateFoodNotification',
    key: 'tavrelToken',
  },
  messages: {
    token: 'webhookToken',
    newToken: 'genWebhookToken',
    waiting: 'getWebhooks',
    delivered: 'updateWebhookMessage',
    key: 'webhookToken',
  },
} satisfies Record<Feed, object>

const token = v.nullish(v.object({ token: v.nullish(v.string()) }))
const answer = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({
    success: v.optional(v.unknown()),
    message: v.optional(v.unknown()),
    /** A feed's token stands under one of these names. */
    reminderToken: token,
    webhookToken: token,
    newToken: token,
    /** The messages, whatever the feed. */
    reminders: v.optional(v.unknown()),
  }),
)

const phone = v.nullish(v.union([v.string(), v.pipe(v.number(), v.transform(String))]))
const waitingMessage = v.object({
  id: v.union([v.string(), v.number()]),
  customer_phone: phone,
  phone,
  message: v.nullish(v.string(), ''),
  /** A file in one of several forms. */
  arquivo: v.optional(v.unknown()),
  desativarFluxo: v.optional(v.unknown()),
  enviado: v.union([v.literal(0), v.literal(false)]),
})

export type WaitingMessage = v.InferOutput<typeof waitingMessage>

/** The tokens that the service has named, until it takes one no longer. */
const tokens = new Map<string, string>()

/** With this token another system reaches the account's customers; null while there is none. */
export async function feedToken(feed: Feed, instanceId: string): Promise<string | null> {
  const { reminderToken, webhookToken } = await ask(names[feed].token, { instance: instanceId })
  return remember(feed, instanceId, (webhookToken ?? reminderToken)?.token)
}

/** Null when there is one already. */
export async function newFeedToken(feed: Feed, instanceId: string): Promise<string | null> {
  const { success, newToken, message } = await ask(names[feed].newToken, { instance: instanceId })
  if (success === true && newToken?.token) return remember(feed, instanceId, newToken.token)
  if (message === 'Token já existe') return null
  throw new Error('O serviço não gerou um token')
}

function remember(feed: Feed, instanceId: string, token: string | null | undefined): string | null {
  if (token) tokens.set(`${feed} ${instanceId}`, token)
  else tokens.delete(`${feed} ${instanceId}`)
  return token || null
}

/** What customers have yet to get. A message that is none costs only itself. */
export async function waitingMessages(feed: Feed, instanceId: string): Promise<WaitingMessage[]> {
  const token = await currentToken(feed, instanceId)
  if (!token) return []
  const { waiting, key } = names[feed]
  const { success, reminders } = await ask(waiting, { [key]: token })
  if (success !== true) remember(feed, instanceId, null)
  if (success !== true || !Array.isArray(reminders)) return []
  const read = reminders.map(message => v.safeParse(waitingMessage, message))
  return read.flatMap(result => (result.success ? result.output : []))
}

export async function markDelivered(feed: Feed, instanceId: string, id: WaitingMessage['id']): Promise<void> {
  const { delivered, key } = names[feed]
  await post(delivered, { id, [key]: await currentToken(feed, instanceId) })
}

const currentToken = async (feed: Feed, instanceId: string): Promise<string | null> =>
  tokens.get(`${feed} ${instanceId}`) ?? feedToken(feed, instanceId)

async function ask(name: string, body: object): Promise<v.InferOutput<typeof answer>> {
  const { output, success } = v.safeParse(answer, await post(name, body))
  // The schema's own message quotes the answer, which may hold a token.
  if (!success) throw new Error(`O serviço deu uma resposta ilegível a "${name}"`)
  return output
}

/** Nobody waits longer for an answer. */
const PATIENCE_MS = 30_000

async function post(name: string, body: object): Promise<string> {
  const response = await fetch(`${config.PEXARO_SERVICE_URL}/usuario/${name}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...body, token: config.PEXARO_SERVICE_TOKEN }),
    signal: AbortSignal.timeout(PATIENCE_MS),
  })
  const content = response.body ? await readWhole(response.body) : ''
  if (!response.ok) throw new Error(`O serviço respondeu a "${name}" com o status ${response.status}`)
  return content.toString()
}
