// Lets customers write to the application where sessions, models and pauses take no time, and reports what it costs.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startCampaigns } from '../../main/bot/campaigns/index.ts'
import { lineOf } from '../../main/bot/chat/index.ts'
import { engines } from '../../main/bot/llm/index.ts'
import { handleMessagesUpsert } from '../../main/bot/router/index.ts'
import { chat } from '../../main/bot/sending/index.ts'
import { learnTime, now } from '../../main/clock.ts'
import { captureConsole } from '../../main/shell/index.ts'
import { settings } from '../../main/state.ts'
import { getAuthDir, getCampanhasFilePath, makeFolder, writeJson } from '../../main/storage/index.ts'
import { defaultSettings } from '../../shared/defaults.ts'
import { DAY_MS, HOUR_MS } from '../../shared/units.ts'
import type { WaSession } from '../../shared/whatsapp.ts'

/** How often a customer asks in one measurement. */
const QUESTIONS = 200
const HOURS = 4
const FEW = 10
const MANY = 10_000
const BUSY = 100

const { setTimeout } = globalThis
/** The pauses between two writings of a file stay: they are what keeps writing cheap. */
const PAUSES_OF_FILES_MS = [50, 1000]
const withoutPauses = (task: () => void, milliseconds: number) =>
  setTimeout(task, milliseconds < DAY_MS && !PAUSES_OF_FILES_MS.includes(milliseconds) ? 0 : milliseconds)
globalThis.setTimeout = withoutPauses as typeof setTimeout

// What is kept of the customers goes with this process.
const home = mkdtempSync(join(tmpdir(), 'pexaro-bench-'))
process.on('exit', () => rmSync(home, { recursive: true }))
process.env.HOME = home
makeFolder(getAuthDir('default'))

let lastId = 0
const newId = () => String(++lastId).padStart(32, '0')
/** The customers who wait for an answer, by address. */
const waiting = new Map<string, () => void>()

const session = {
  isConnected: () => true,
  now: Date.now,
  sendPresenceUpdate: async () => {},
  readMessages: async () => {},
  async sendMessage(chatId: string) {
    waiting.get(chatId)?.()
  },
} as Partial<WaSession> as WaSession

captureConsole()
engines[0]!.reply = async () => 'R$ 10'
settings.set('default', {
  ...defaultSettings,
  TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: 0,
  SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA: 0,
})
lineOf('default').opens(session)

type Program = typeof handleMessagesUpsert

/** The least that answers. */
const echo: Program = ({ sock, messagesUpsert }) => {
  const chatId = messagesUpsert.messages[0]!.key.remoteJid!
  console.log(`Mensagem de ${chatId}`)
  setTimeout(() => sock.sendMessage(chatId, { text: 'R$ 10' }), 0)
}

function asks(customer: number, program: Program): Promise<void> {
  const remoteJid = `${5511900000000 + customer}@s.whatsapp.net`
  const id = newId()
  // A customer who always says the same is taken for a machine.
  const msg = { key: { remoteJid, fromMe: false, id }, message: { conversation: `Quanto custam ${Number(id)} pães?` } }
  return new Promise(resolve => {
    waiting.set(remoteJid, resolve)
    program({ sock: session, messagesUpsert: { type: 'notify', messages: [msg] }, instanceId: 'default', since: 0 })
  })
}

/**
 * Has so many customers ask again and again, each as soon as he has been answered, with an hour's rest now and then.
 */
async function answer(customers: number, program: Program = handleMessagesUpsert) {
  const [start, before] = [performance.now(), process.cpuUsage()]
  const conversation = async (customer: number) => {
    for (let asked = 0; asked < QUESTIONS / HOURS; asked++) await asks(customer, program)
  }
  for (let hour = 0; hour < HOURS; hour++) {
    learnTime(now() + HOUR_MS)
    await Promise.all(Array.from({ length: customers }, (_, customer) => conversation(customer)))
  }
  const { user, system } = process.cpuUsage(before)
  const messages = customers * QUESTIONS
  return { microsecondsOfWork: (user + system) / messages, perSecond: messages / ((performance.now() - start) / 1000) }
}

/** The bytes that stay in use for each of many things. */
async function bytesEach(make: (number: number) => unknown): Promise<number> {
  const inUse = async () => {
    await new Promise(resolve => setTimeout(resolve, 100))
    globalThis.gc!()
    return process.memoryUsage().heapUsed
  }
  const before = await inUse()
  await Promise.all(Array.from({ length: MANY }, (_, number) => make(number)))
  return ((await inUse()) - before) / MANY
}

/** The milliseconds for each of the first messages that something sends; it may go on with more. */
async function millisecondsEach(send: () => void): Promise<number> {
  const start = performance.now()
  await new Promise<void>(resolve => {
    let left = QUESTIONS
    session.sendMessage = async () => {
      if (--left === 0) resolve()
    }
    send()
  })
  return (performance.now() - start) / QUESTIONS
}

async function sendToMany(): Promise<void> {
  for (let number = 0; number < QUESTIONS; number++) await chat('default', `${number}@s.whatsapp.net`).say('R$ 10')
}

function sendCampaign(): void {
  const numeros = Array.from({ length: MANY }, (_, number) => String(5511900000000 + number))
  const campaign = { id: 1, instanceId: 'default', mensagem: 'R$ 10', numeros }
  writeJson(getCampanhasFilePath('default'), [campaign])
  settings.get('default')!.DISPARO_INTELIGENTE_ATIVO = true
  globalThis.setInterval = withoutPauses as unknown as typeof setInterval
  startCampaigns('default')
}

await answer(FEW)
const withFew = await answer(FEW)
const bytesPerChat = await bytesEach(number => asks(FEW + number, handleMessagesUpsert))
const withMany = await answer(FEW)
const { perSecond } = await answer(BUSY)
process.send!({
  perSecond,
  echoesPerSecond: (await answer(BUSY, echo)).perSecond,
  withFewChats: withFew.microsecondsOfWork,
  withManyChats: withMany.microsecondsOfWork,
  bytesPerChat,
  bytesPerTimer: await bytesEach(() => void setTimeout(() => {}, DAY_MS)),
  perMessage: await millisecondsEach(sendToMany),
  perCampaignNumber: await millisecondsEach(sendCampaign),
})
process.exit()
