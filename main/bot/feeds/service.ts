import * as v from 'valibot'
import type { Feed } from '../../../shared/feeds.ts'
import { config } from '../../config.ts'
import { askJson, type JsonService, MOST_ANSWER_BYTES } from '../util/index.ts'

/** The service's names for the requests of each feed, and for the feed's token in them. */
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
const answer = v.object({
  success: v.optional(v.unknown()),
  message: v.optional(v.unknown()),
  /** A feed's token stands under one of these names. */
  reminderToken: token,
  webhookToken: token,
  newToken: token,
  /** The messages, whatever the feed. */
  reminders: v.optional(v.unknown()),
})

const phone = v.nullish(v.union([v.string(), v.pipe(v.number(), v.transform(String))]))
const waitingMessage = v.pipe(
  v.object({
    id: v.union([v.string(), v.number()]),
    customer_phone: phone,
    phone,
    message: v.nullish(v.string(), ''),
    /** A file in one of several forms. */
    arquivo: v.optional(v.unknown()),
    desativarFluxo: v.optional(v.unknown()),
    /** The service also hands over what is delivered. */
    enviado: v.union([v.literal(0), v.literal(false)]),
  }),
  v.transform(({ customer_phone, phone, ...message }) => ({ ...message, phone: customer_phone ?? phone ?? '' })),
)

export type WaitingMessage = v.InferOutput<typeof waitingMessage>

/** The tokens that the service has named, until it takes one no longer. */
const tokens = new Map<string, string>()

/** With this token another system reaches the account's customers; null while there is none. */
export async function feedToken(feed: Feed, instanceId: string): Promise<string | null> {
  const { reminderToken, webhookToken } = await ask(names[feed].token, { instance: instanceId }, answer)
  return remember(feed, instanceId, (webhookToken ?? reminderToken)?.token)
}

/** Null when there is one already. */
export async function newFeedToken(feed: Feed, instanceId: string): Promise<string | null> {
  const { success, newToken, message } = await ask(names[feed].newToken, { instance: instanceId }, answer)
  if (success === true && newToken?.token) return remember(feed, instanceId, newToken.token)
  if (message === 'Token já existe') return null
  throw new Error('O serviço não gerou um token')
}

function remember(feed: Feed, instanceId: string, token: string | null | undefined): string | null {
  if (token) tokens.set(`${feed} ${instanceId}`, token)
  else tokens.delete(`${feed} ${instanceId}`)
  return token || null
}

/** The messages that are not delivered yet. One that cannot be read costs only itself. */
export async function waitingMessages(feed: Feed, instanceId: string): Promise<WaitingMessage[]> {
  const token = await currentToken(feed, instanceId)
  if (!token) return []
  const { waiting, key } = names[feed]
  // Some messages hold files.
  const { success, reminders } = await ask(waiting, { [key]: token }, answer, MOST_ANSWER_BYTES)
  if (success !== true) remember(feed, instanceId, null)
  if (success !== true || !Array.isArray(reminders)) return []
  const read = reminders.map(message => v.safeParse(waitingMessage, message))
  return read.flatMap(result => (result.success ? result.output : []))
}

export async function markDelivered(feed: Feed, instanceId: string, id: WaitingMessage['id']): Promise<void> {
  const { delivered, key } = names[feed]
  await ask(delivered, { id, [key]: await currentToken(feed, instanceId) }, v.unknown())
}

const currentToken = async (feed: Feed, instanceId: string): Promise<string | null> =>
  tokens.get(`${feed} ${instanceId}`) ?? (await feedToken(feed, instanceId))

const service: JsonService = { name: 'O serviço' }

function ask<Answer>(name: string, body: object, schema: v.GenericSchema<unknown, Answer>, mostBytes?: number) {
  const request = {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...body, token: config.PEXARO_SERVICE_TOKEN }),
  }
  return askJson(service, `${config.PEXARO_SERVICE_URL}/usuario/${name}`, schema, request, mostBytes)
}
