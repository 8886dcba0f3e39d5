import { expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { createWorld } from '../simulator/testing.ts'

/** The page's socket in Node.js, with the origin that a browser adds. */
class PageSocket extends WebSocket {
  static last: PageSocket

  constructor(address: URL) {
    super(address, { origin: `http://${address.host}` })
    // In a browser a connection that cannot be made only closes.
    this.on('error', () => {})
    // Pages of earlier tests go on trying.
    this.on('open', () => {
      PageSocket.last = this
    })
  }
}

async function openPage() {
  const world = await createWorld({ paired: false })
  vi.stubGlobal('WebSocket', PageSocket)
  vi.stubGlobal('location', { hash: `#${world.windowAddress}` })
  return { world, ...(await import('./shell.ts')) }
}

test('when the connection breaks, open calls fail and later messages wait for the next one', async () => {
  const { world, call, isConnectionLost, on, onConnectionChange, send } = await openPage()

  expect(await call('get-files-folder', 'default')).toContain(world.home)
  const changes: boolean[] = []
  onConnectionChange(() => changes.push(isConnectionLost()))
  const unanswered = call('get-logs')
  await new Promise(process.nextTick)
  PageSocket.last.terminate()
  await expect(unanswered).rejects.toThrow('interrompida')
  expect(isConnectionLost()).toBe(true)
  const reply = new Promise(resolve => on('get_instance_list_reply', resolve))
  send('get_instance_list')
  expect(await reply).toEqual(['default'])
  expect(changes).toEqual([true, false])
})

test('a page that was cut off comes back as the same one, and gets what it has missed', async () => {
  const { world, ask, on, onConnectionChange } = await openPage()
  const load = () => ask('load_settings', 'load_settings_reply', 'default')
  const [record] = await load()
  const missed = new Promise(resolve => on('load_settings_reply', resolve))
  const lost = new Promise<void>(resolve => onConnectionChange(resolve))
  PageSocket.last.terminate()
  await lost
  await world.saveSettings({ GROK_PROMPT: 'aprendido' })
  expect(await missed).toEqual({ ...record, GROK_PROMPT: 'aprendido' })
  const newSettings = { ...record!, GROK_PROMPT: 'aprendido', LANG: 'es' }
  await ask('save_settings', 'save_settings_reply', { newSettings, instanceId: 'default' })
  expect(await load()).toMatchObject([{ LANG: 'es', GROK_PROMPT: 'aprendido' }, 'default'])
})
