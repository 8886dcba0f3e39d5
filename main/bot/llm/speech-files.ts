import { randomUUID } from 'node:crypto'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { getAuthDir } from '../../storage/index.ts'

/** Keeps a spoken answer, named by the message that it answers. Who sends it deletes it. */
export async function writeSpeech(sound: Buffer, messageId?: string | null): Promise<string> {
  const folder = getAuthDir('default')
  await mkdir(folder, { recursive: true })
  const name = messageId?.replace(/[^\w-]/g, '_') || randomUUID()
  const path = join(folder, `resposta-audio-${name}.mp3`)
  await writeFile(path, sound, { mode: 0o600 })
  return path
}
