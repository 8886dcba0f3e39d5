import { randomUUID } from 'node:crypto'
import { rmSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import os from 'node:os'
import { join } from 'node:path'
import { makeFolder } from '../../storage/index.ts'

export * from 'baileys'
export { downloadMediaMessage } from './download.ts'

// The encryption underneath the client prints its session records to the console, private keys included.
for (const level of ['info', 'warn'] as const) {
  const print = console[level]
  console[level] = (...values: unknown[]) => {
    if (!values.some(value => value?.constructor?.name === 'SessionEntry')) print(...values)
  }
}

// What the client sends lies in the temporary folder meanwhile, where everybody could read it: this one is closed. It
// is made at each use, because systems clear away what nobody has touched for days.
const folder = join(os.tmpdir(), `pexaro-${randomUUID()}`)
function tmpdir(): string {
  makeFolder(folder)
  return folder
}
Object.assign(os, { tmpdir })
syncBuiltinESMExports()
process.once('exit', () => rmSync(folder, { recursive: true, force: true }))
