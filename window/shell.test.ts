import { expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { createWorld } from '../simulator/testing.ts'
import { openWindow } from './testing.ts'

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

test('a page that was cut off shows what others have changed meanwhile, beside what its owner edits', async () => {
  const { world, page } = await openWindow({ paired: false })
  let cuts = () => {}
  let isCut = false
  await page.routeWebSocket(/socket$/, socket => {
    if (isCut) return void socket.close({ code: 1011 })
    const server = socket.connectToServer()
    cuts = () => {
      isCut = true
      for (const side of [socket, server]) void side.close({ code: 1011 })
    }
  })
  await page.reload()
  const [on, off] = ['ativar', 'desativar'].map(what => page.getByLabel(`Mensagem que irá ${what} a IA na conversa.`))
  await on!.fill('Volte')
  cuts()
  await world.saveSettings({ GATILHO_DESATIVAR_IA: 'Pare' })
  expect(await off!.inputValue()).not.toBe('Pare')
  isCut = false
  await expect.poll(() => off!.inputValue()).toBe('Pare')
  expect(await on!.inputValue()).toBe('Volte')
})
