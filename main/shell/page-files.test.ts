import type { ServerResponse } from 'node:http'
import { expect, test, vi } from 'vitest'
import { PAGE_RECORD } from '../../shared/wire.ts'
import { bringWithPage, sendFile } from './page-files.ts'

vi.mock('node:path', async original => (await original<typeof import('node:path')>()).win32)
vi.mock('node:fs/promises', async original => {
  const { readFile } = await original<typeof import('node:fs/promises')>()
  return { readFile: (path: string) => readFile(path.replaceAll('\\', '/')) }
})

test('on Windows, too, the page comes with its record, and nothing that lies beside it comes', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  bringWithPage(() => undefined)
  const end = vi.fn()
  const response = { setHeader: () => {}, writeHead: () => response, end } as unknown as ServerResponse
  await sendFile('', response)
  expect(end).toHaveBeenLastCalledWith(expect.stringContaining(`id="${PAGE_RECORD}"`))
  await sendFile('..%5c..%5cpackage.json', response)
  expect(end).toHaveBeenLastCalledWith()
})
