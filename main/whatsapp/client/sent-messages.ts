import { appendFileSync, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs'
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { proto, WAMessageContent } from 'baileys'
import { DAY_MS } from '../../../shared/units.ts'

/** The folder of an account that holds what it has sent, with a file for each day. */
export const SENT_MESSAGES = 'sent-messages'

const KEPT_DAYS = 3
/** Beyond this size a day's file begins anew. */
const LARGEST_FILE = 16 * 1024 * 1024

/** What was sent, for phones that could not read it and ask for it again. */
export interface SentMessages {
  keep(id: string, content: WAMessageContent): void
  find(id: string): Promise<WAMessageContent | undefined>
}

export function openSentMessages(accountFolder: string, client: typeof proto): SentMessages {
  const folder = join(accountFolder, SENT_MESSAGES)

  function beginDay(today: number): void {
    mkdirSync(folder, { recursive: true, mode: 0o700 })
    for (const day of readdirSync(folder)) if (Number(day) < today - KEPT_DAYS) rmSync(join(folder, day))
  }

  return {
    keep(id, content) {
      const today = Math.floor(Date.now() / DAY_MS)
      const file = join(folder, String(today))
      const size = statSync(file, { throwIfNoEntry: false })?.size
      if (size === undefined) beginDay(today)
      else if (size > LARGEST_FILE) rmSync(file)
      const bytes = Buffer.from(client.Message.encode(content).finish())
      appendFileSync(file, `\n${id} ${bytes.toString('base64')}`, { mode: 0o600 })
    },

    async find(id) {
      const days = await readdir(folder).catch(() => [])
      for (const day of days.sort().reverse()) {
        const lines = await readFile(join(folder, day), 'latin1')
        const place = lines.lastIndexOf(`\n${id} `)
        if (place < 0) continue
        const [, , content] = lines.slice(place).split(/[ \n]/, 3)
        return client.Message.decode(Buffer.from(content!, 'base64'))
      }
      return undefined
    },
  }
}
