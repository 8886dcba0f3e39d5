import { randomUUID } from 'node:crypto'
import { writeFile } from 'node:fs/promises'
import { FIRST_INSTANCE } from '../../../shared/instances.ts'
import { getAuthDir, getSpeechFilePath, makeFolder } from '../../storage/index.ts'

/** Keeps a spoken answer, named by the message that it answers. Its sender deletes it. */
export async function writeSpeech(sound: Buffer, messageId?: string | null): Promise<string> {
  makeFolder(getAuthDir(FIRST_INSTANCE))
  const path = getSpeechFilePath(messageId?.replace(/[^\w-]/g, '_') || randomUUID())
  await writeFile(path, sound, { mode: 0o600 })
  return path
}
