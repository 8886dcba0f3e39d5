import { fork } from 'node:child_process'
import { once } from 'node:events'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { chromium } from 'playwright-core'
import { findBrowser, hasScreen } from '../../main/shell/index.ts'
import { channels } from '../../shared/channels.ts'
import type { AiEngine } from '../../shared/settings.ts'
import { openWindow } from '../../simulator/window.ts'
import type { ModelCosts } from './model-costs.ts'
import { application, type Program, running } from './programs.ts'

const STARTS = 5

/** The middle of several starts, each with a new data folder and a new browser. */
export async function startToWindow(program: string[]): Promise<number> {
  const times: number[] = []
  while (times.length < STARTS) {
    const start = performance.now()
    await running(program, async ({ address }) => {
      const browser = await chromium.launch({ executablePath: findBrowser(), headless: !hasScreen() })
      const page = await browser.newPage()
      await page.goto(address)
      await page.getByRole('heading').first().waitFor()
      times.push(performance.now() - start)
      await browser.close()
    })
  }
  return times.sort((a, b) => a - b)[Math.floor(STARTS / 2)]!
}

const REST_MS = 8000

export const memoryAtRest = (program: string[]) =>
  running(program, async ({ memory }) => {
    await delay(REST_MS)
    return (await memory()) / 2 ** 20
  })

export const settingsSaved = () =>
  running(application, async ({ address }) => {
    const { window, record } = await openSettings(address)
    return perSecond(async () => {
      window.send(channels.SAVE_SETTINGS, { newSettings: record, instanceId: 'default' })
      await window.hears(channels.SAVE_SETTINGS_REPLY)
    })
  })

export const recordsWritten = () =>
  running(application, async ({ address, home }) => {
    const { record } = await openSettings(address)
    return perSecond(() => writeFileSync(join(home, 'record.json'), JSON.stringify(record, null, 2)))
  })

async function openSettings(address: Program['address']) {
  const window = await openWindow(address)
  window.send(channels.SET_INSTANCE_ID, 'default')
  const [record] = await window.hears(channels.LOAD_SETTINGS_REPLY)
  return { window, record: record! }
}

interface AnsweringCosts {
  perSecond: number
  echoesPerSecond: number
  /** Microseconds of work for one message. */
  withFewChats: number
  withManyChats: number
  bytesPerChat: number
  bytesPerTimer: number
  /** Milliseconds for a message that is sent, and for one that a campaign to 10,000 sends. */
  perMessage: number
  perCampaignNumber: number
}

let answering: Promise<AnsweringCosts> | undefined

/** One run gives all the figures about answering. */
export async function answeringCosts(): Promise<AnsweringCosts> {
  answering ??= (async () => {
    const program = fork('scripts/bench/answering.ts', {
      execArgv: ['--expose-gc'],
      stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
    })
    const [costs] = await once(program, 'message')
    return costs
  })()
  return answering
}

/** What the models of one engine get, in a process of its own: a simulated clock counts for all of it. */
export async function modelCostsWith(engine: AiEngine): Promise<ModelCosts> {
  const program = fork('scripts/bench/asking-models.ts', [engine], { stdio: ['ignore', 'ignore', 'ignore', 'ipc'] })
  const [costs] = await once(program, 'message')
  return costs
}

async function perSecond(work: () => unknown, seconds = 2): Promise<number> {
  const end = performance.now() + seconds * 1000
  let times = 0
  for (; performance.now() < end; times++) await work()
  return times / seconds
}
