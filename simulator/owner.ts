// What an owner does in his window.

import { channels } from '../shared/channels.ts'
import type { InstanceSettings } from '../shared/settings.ts'
import type { Running, SettingsChanges } from './index.ts'
import type { Phone } from './whatsapp/index.ts'
import { openWindow, type WindowClient } from './window.ts'

const MOST_SECONDS_TO_CONNECT = 60

/** Opens a window for one account, which comes into being by it, and leaves the notices to the world's own window. */
async function inWindow(
  { windowAddress }: Running,
  instanceId: string,
  work: (window: WindowClient, settings: InstanceSettings) => Promise<void>,
): Promise<void> {
  const window = await openWindow(windowAddress)
  try {
    window.send(channels.SET_INSTANCE_ID, instanceId)
    const [settings] = await window.hears(channels.LOAD_SETTINGS_REPLY)
    await work(window, settings!)
  } finally {
    window.close()
  }
}

/** Changes an account's settings as the window does. */
export const saveSettings = (world: Running, changes: SettingsChanges, instanceId: string): Promise<void> =>
  inWindow(world, instanceId, async (window, settings) => {
    const newSettings = { ...settings, ...(typeof changes === 'function' ? changes(settings) : changes) }
    window.send(channels.SAVE_SETTINGS, { newSettings, instanceId, base: settings })
    const [{ success }] = await window.hears(channels.SAVE_SETTINGS_REPLY)
    if (!success) throw new Error(`The settings of "${instanceId}" were not saved`)
  })

/** Has an account show its code and a phone scan it, until the two are connected. */
export const pair = (world: Running, phone: Phone, instanceId: string): Promise<void> =>
  inWindow(world, instanceId, async window => {
    const instance = () => world.network.instances.get(instanceId)
    if (instance()?.phone) throw new Error(`The instance "${instanceId}" is paired already`)
    window.send(channels.START_WHATS, instanceId)
    await phone.scans(await comes(world, 'a code to scan', () => instance()?.qr))
    await comes(world, 'the connection', () => instance()?.status === 'open')
    world.window.forgets()
  })

/** Lets time pass until there is what somebody waits for. */
async function comes<T>({ passes }: Running, what: string, look: () => T): Promise<NonNullable<T>> {
  for (let seconds = 0; seconds < MOST_SECONDS_TO_CONNECT; seconds++) {
    const found = look()
    if (found) return found
    await passes('1s')
  }
  throw new Error(`Nobody has seen ${what} for a minute`)
}
