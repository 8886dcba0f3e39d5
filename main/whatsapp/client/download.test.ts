import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { generateWAMessageContent, type WAMessage } from 'baileys'
import { expect, onTestFinished, test, vi } from 'vitest'
import { getDownloadMediaMessage } from './index.ts'

const picture = randomBytes(300_000)

/** A message with a picture, whose file WhatsApp delivers like this. */
async function messageWithPicture(deliver: (file: Buffer) => RequestListener): Promise<WAMessage> {
  let file = Buffer.alloc(0)
  const message = await generateWAMessageContent(
    { image: picture, jpegThumbnail: '' },
    {
      async upload(path) {
        file = await readFile(path)
        return { mediaUrl: '', directPath: '/picture' }
      },
    },
  )
  const server = createServer(deliver(file)).listen(0, '127.0.0.1')
  await once(server, 'listening')
  onTestFinished(() => void server.close())
  const { fetch } = globalThis
  vi.stubGlobal('fetch', (address: string, options: RequestInit) => {
    expect(address).toBe('https://mmg.whatsapp.net/picture')
    return fetch(`http://127.0.0.1:${(server.address() as AddressInfo).port}`, options)
  })
  onTestFinished(() => void vi.unstubAllGlobals())
  return { key: {}, message } as WAMessage
}

test('a file arrives as it was sent', async () => {
  const message = await messageWithPicture(file => (_, response) => response.end(file))
  const download = await getDownloadMediaMessage()
  expect(picture.equals(await download(message, 'buffer', {}))).toBe(true)
})

test('a connection that breaks in the middle of a file fails that download only', async () => {
  const message = await messageWithPicture(file => (_, response) => {
    response.writeHead(200, { 'content-length': file.length })
    response.write(file.subarray(0, 100_000), () => response.destroy())
  })
  const download = await getDownloadMediaMessage()
  await expect(download(message, 'buffer', {})).rejects.toThrow()
})

test.each(['.evil.example/picture', '@evil.example/picture', ':8080/picture'])(
  'a customer cannot have a file fetched from elsewhere (%j)',
  async directPath => {
    const message = await messageWithPicture(file => (_, response) => response.end(file))
    message.message!.imageMessage!.directPath = directPath
    const download = await getDownloadMediaMessage()
    await expect(download(message, 'buffer', {})).rejects.toThrow('WhatsApp')
  },
)

test('a redirect leads nowhere', async () => {
  const message = await messageWithPicture(file => ({ url }, response) => {
    if (url === '/elsewhere') response.end(file)
    else response.writeHead(302, { location: '/elsewhere' }).end()
  })
  const download = await getDownloadMediaMessage()
  await expect(download(message, 'buffer', {})).rejects.toThrow()
})
