import { mkdtempSync, rmSync } from 'node:fs'
import { request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeAll, expect, test, vi } from 'vitest'
import { until } from '../../simulator/testing.ts'
import {
  closeShell,
  findBrowser,
  isPageOpen,
  openBrowserWindow,
  requestSingleInstanceLock,
  windowAddress,
} from './index.ts'
import { ticketAddress, ticketCookie } from './server.ts'

const showWindow = vi.fn()
let secret = ''

beforeAll(async () => {
  const home = mkdtempSync(join(tmpdir(), 'pexaro-'))
  vi.stubEnv('HOME', home)
  vi.spyOn(console, 'error').mockReturnValue()
  await requestSingleInstanceLock(showWindow)
  secret = new URL(windowAddress()).pathname
  return async () => {
    await closeShell()
    rmSync(home, { recursive: true, maxRetries: 5 })
  }
})

function ask(path: string, method = 'GET', headers = {}): Promise<{ status?: number; location?: string }> {
  return new Promise((resolve, reject) => {
    const asking = request(new URL(path, windowAddress()), { method, headers: { ...headers, Connection: 'Upgrade' } })
    asking.on('response', ({ statusCode, headers }) => resolve({ status: statusCode, location: headers.location }))
    asking.on('upgrade', ({ statusCode }, socket) => {
      socket.destroy()
      resolve({ status: statusCode })
    })
    asking.on('error', reject).end()
  })
}

const socket = { Upgrade: 'websocket', 'Sec-WebSocket-Version': '13', 'Sec-WebSocket-Key': 'dGhlIHNhbXBsZSBub25jZQ==' }
const own = () => ({ Origin: new URL(windowAddress()).origin })
const foreign = { Origin: 'http://shop.example' }

const comesIn = () => ask(`${secret}socket`, 'GET', { ...socket, ...own() })

test('a page that comes while a virus scanner holds the library comes in later', async () => {
  vi.doMock('ws', () => {
    throw new Error('EBUSY')
  })
  await expect(comesIn()).rejects.toThrow()
  vi.doUnmock('ws')
  expect(await comesIn()).toEqual({ status: 101 })
})

test('only the own page comes in', async () => {
  expect(await comesIn()).toEqual({ status: 101 })
  expect(await ask(`${secret}show`, 'POST')).toEqual({ status: 204 })
  expect(showWindow).toHaveBeenCalledOnce()
})

test.each([
  ['without the secret', () => ask('/')],
  ['with a wrong secret', () => ask('/0123456789/index.html')],
  ['under a name that leads to this address', () => ask(secret, 'GET', { Host: 'shop.example' })],
  ['from the page of another site', () => ask(`${secret}show`, 'POST', foreign)],
  ['to show the window, without the secret', () => ask('/show', 'POST')],
  ['for something that is not offered', () => ask(secret, 'DELETE')],
  ['for a connection without the secret', () => ask('/socket', 'GET', { ...socket, ...own() })],
  ['for a connection from another site', () => ask(`${secret}socket`, 'GET', { ...socket, ...foreign })],
  ['for a connection from nowhere', () => ask(`${secret}socket`, 'GET', socket)],
])('a request %s is refused', async (_what, asking) => {
  showWindow.mockClear()
  expect(await asking()).toEqual({ status: 403 })
  expect(showWindow).not.toHaveBeenCalled()
})

test('no address leads out of the folder of the page', async () => {
  expect(await ask(`${secret}..%2f..%2fpackage.json`)).toEqual({ status: 404 })
  expect(await ask(`${secret}%`)).toEqual({ status: 404 })
})

test('a browser whose command line holds no secret comes in by its cookie', async () => {
  const cookie = ticketCookie()
  expect(await ask(cookie.url)).toEqual({ status: 403 })
  const window = openBrowserWindow(findBrowser()!, cookie.url, { cookie, switches: ['--headless'] })
  await until(isPageOpen)
  expect(await ask(cookie.url, 'GET', { Cookie: `ticket=${cookie.value}` })).toEqual({ status: 403 })
  window.close()
  await window.ended
})

test('a ticket leads to the page once', async () => {
  const ticket = ticketAddress()
  expect(ticket).not.toContain(secret)
  expect(await ask(ticket)).toEqual({ status: 303, location: windowAddress() })
  expect(await ask(ticket)).toEqual({ status: 403 })
})
