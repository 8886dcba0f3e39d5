import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import type { WebSocketServer } from 'ws'
import { config } from '../config.ts'
import { acceptPage } from './channels.ts'
import { sendFile } from './page-files.ts'
import { onQuit } from './quit.ts'

// An import would look at every export and so load what `fetch` needs, which the start has no time for.
const { createServer } = process.getBuiltinModule('node:http')

/** Everything lies below a path that is made anew at each start; a request without it is refused. */
const secretPath = `/${randomName()}/`
const tickets = new Set<string>()
/** What speaks with pages loads with the first one. */
let sockets: Promise<WebSocketServer> | undefined
let host = ''

/** Opens the loopback address for the page, its connection, and the next start of the application. */
export async function openServer(onSecondStart: () => void): Promise<void> {
  const server = createServer((request, response) => answer(request, response, onSecondStart))
  server.on('upgrade', connect)
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  host = `127.0.0.1:${(server.address() as AddressInfo).port}`
  onQuit(async () => {
    for (const socket of (await sockets)?.clients ?? []) socket.terminate()
    server.closeAllConnections()
    server.close()
  })
}

type PageHandler = (request: IncomingMessage, response: ServerResponse) => Promise<void>
const pages = new Map<string, PageHandler>()

/**
 * Has a feature answer all that comes to a place of this address, such as "/google": pages for the owner's own browser,
 * which gets no way to the window's channels. The feature itself tells who may see them.
 */
export function servePage(place: string, handler: PageHandler): string {
  pages.set(place, handler)
  return `http://${host}${place}`
}

export const serverAddress = (): string => `http://${host}${secretPath}`

/** The page's address for as long as the application runs. */
export const windowAddress = (): string =>
  config.PEXARO_PAGE_URL ? `${config.PEXARO_PAGE_URL}/#${serverAddress()}` : serverAddress()

/** Leads to the page once. */
export const ticketAddress = (): string => `http://${host}/?${newTicket()}`

/** Lets its browser into the page once. The address alone lets nobody in, so it may stand in a command line. */
export const ticketCookie = () => ({
  url: `http://${host}/`,
  name: 'ticket',
  value: newTicket(),
  httpOnly: true,
  sameSite: 'Strict',
})

function newTicket(): string {
  const ticket = randomName()
  tickets.add(ticket)
  return ticket
}

function answer(request: IncomingMessage, response: ServerResponse, onSecondStart: () => void): void {
  const { method, url = '' } = request
  const page = pages.get(/^\/[^/?]*/.exec(url)?.[0] ?? '')
  response.setHeaders(headers())
  if (!isFromHere(request)) response.writeHead(403).end()
  else if (page) void answerWith(page, request, response)
  else if (method === 'GET' && /^\/(\?|$)/.test(url)) takeTicket(request, response)
  else if (method === 'GET' && url.startsWith(secretPath)) void sendFile(url.slice(secretPath.length), response)
  else if (method === 'POST' && url === `${secretPath}show`) {
    onSecondStart()
    response.writeHead(204).end()
  } else response.writeHead(403).end()
}

async function answerWith(page: PageHandler, request: IncomingMessage, response: ServerResponse): Promise<void> {
  try {
    await page(request, response)
  } catch (error) {
    console.error('❌ Uma página para o navegador falhou:', error)
    response.writeHead(500).end()
  }
}

/** Dark like the page that follows. */
const waitingPage = '<!doctype html><meta name="color-scheme" content="dark"><title>Pexaro</title>'

function takeTicket({ url = '', headers }: IncomingMessage, response: ServerResponse): void {
  const ticket = url.slice(2) || /\bticket=([\w-]+)/.exec(headers.cookie ?? '')?.[1] || ''
  if (tickets.delete(ticket)) {
    response.writeHead(303, { Location: windowAddress(), 'Set-Cookie': 'ticket=; Max-Age=0' }).end()
  } else {
    // A browser that has only just started may ask before it has its cookie.
    response.writeHead(403, { 'Content-Type': 'text/html', Refresh: '0' }).end(waitingPage)
  }
}

async function connect(request: IncomingMessage, socket: Duplex, head: Buffer): Promise<void> {
  socket.on('error', () => socket.destroy())
  if (isFromHere(request) && request.headers.origin && request.url === `${secretPath}socket`) {
    sockets ??= openSockets()
    const opened = await sockets.catch(triesLater)
    if (opened) opened.handleUpgrade(request, socket, head, acceptPage)
    else socket.destroy()
  } else socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n')
}

/** A virus scanner may hold the files of the library. The page connects again before long. */
function triesLater(error: unknown): void {
  console.error('❌ A janela ainda não pôde ser ligada:', error)
  sockets = undefined
}

async function openSockets(): Promise<WebSocketServer> {
  const { WebSocketServer } = await import('ws')
  return new WebSocketServer({ noServer: true })
}

/** Neither a foreign name that leads to this address, nor the page of another site. */
function isFromHere({ headers }: IncomingMessage): boolean {
  const origins = [`http://${host}`, URL.parse(config.PEXARO_PAGE_URL)?.origin]
  return headers.host === host && (headers.origin === undefined || origins.includes(headers.origin))
}

function headers(): Map<string, string> {
  const policy = [
    "default-src 'self'",
    `connect-src 'self' ws://${host}`,
    "img-src 'self' data: blob:",
    "style-src 'self' 'unsafe-inline'",
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ]
  return new Map([
    ['Content-Security-Policy', policy.join('; ')],
    ['Referrer-Policy', 'no-referrer'],
    ['X-Content-Type-Options', 'nosniff'],
    // The next start has another address: a copy kept on the disk would never be used.
    ['Cache-Control', 'no-store'],
  ])
}

function randomName(): string {
  return randomBytes(24).toString('base64url')
}
