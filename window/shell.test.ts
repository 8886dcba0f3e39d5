import { expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { createWorld } from '../simulator/testing.ts'

/** The page's socket in Node.js, with the origin that a browser adds. */
class PageSocket extends WebSocket {
  static last: PageSocket

  constructor(address: URL) {
    super(address, { origin: `http://${address.host}` })
    PageSocket.last = this
  }
}

test('when the connection breaks, open calls fail and later messages wait for the next one', async () => {
  const world = await createWorld({ paired: false })
  vi.stubGlobal('WebSocket', PageSocket)
  vi.stubGlobal('location', { hash: `#${world.windowAddress}` })
  const { call, isConnectionLost, on, onConnectionChange, send } = await import('./shell.ts')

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
