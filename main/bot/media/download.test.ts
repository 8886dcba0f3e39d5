import { PassThrough } from 'node:stream'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { type ProtocolLibrary, useProtocolLibrary } from '../../whatsapp/client/library.ts'
import { download, whenThereIsRoom } from './download.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const pdfOf = (megabytes: number): WaMessage => ({
  key: {},
  message: { documentMessage: { fileLength: megabytes * 2 ** 20 } },
})

/** WhatsApp's servers, which send a file piece by piece. */
function serve(): PassThrough[] {
  const files: PassThrough[] = []
  const downloadMediaMessage = async () => files[files.push(new PassThrough()) - 1]!
  useProtocolLibrary(async () => ({ downloadMediaMessage }) as unknown as ProtocolLibrary)
  return files
}

const passes = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

test('a file may take its time, but a host that falls silent is given up', async () => {
  const files = serve()
  const slow = download(pdfOf(1))
  const silent = download(pdfOf(1))
  const refusal = expect(silent).rejects.toThrow()
  for (const piece of ['a', 'b', 'c']) {
    await passes(15)
    files[0]!.write(piece)
  }
  files[0]!.end()
  expect(String(await slow)).toBe('abc')
  await refusal
})

test('a host that sends for ever is given up', async () => {
  const files = serve()
  const refusal = expect(download(pdfOf(1))).rejects.toThrow()
  for (let quarter = 0; quarter < 30; quarter++) {
    await passes(15)
    if (!files[0]!.destroyed) files[0]!.write('a')
  }
  await refusal
})

test('as many large files are read at once as memory has room for, and they hold up no others', async () => {
  /** Ends the reading of a file, by the megabytes of those that are being read. */
  const atWork = new Map<number, () => void>()
  const read = (megabytes: number) =>
    whenThereIsRoom([pdfOf(megabytes)], () => new Promise<void>(end => atWork.set(megabytes, end)))
  const finish = async (...files: number[]) => {
    for (const file of files) {
      atWork.get(file)!()
      atWork.delete(file)
    }
    await passes(0)
    return [...atWork.keys()]
  }
  for (const megabytes of [200, 19, 18, 17, 90, 6, 1]) void read(megabytes)
  expect(await finish()).toEqual([200, 19, 18, 1])
  expect(await finish(200, 19, 1)).toEqual([18, 17])
  expect(await finish(18)).toEqual([17])
  expect(await finish(17)).toEqual([90])
  expect(await finish(90)).toEqual([6])
  expect(await finish(6)).toEqual([])
})

test('spreadsheets that somebody made to take for ever hold up no other file', async () => {
  const sheet: WaMessage = { key: {}, message: { documentMessage: { fileName: 'a.XLSX', fileLength: 100 } } }
  for (let file = 0; file < 200; file++) void whenThereIsRoom([sheet], () => new Promise(() => {}))
  expect(await whenThereIsRoom([pdfOf(1)], async () => 'read')).toBe('read')
})
