import { stat } from 'node:fs/promises'
import { text } from 'node:stream/consumers'
import type { BackupMetadata } from '../../shared/channels.ts'
import { told } from '../../shared/told.ts'
import { BYTES_PER_FILE, entriesOf, hasRoomFor, isOutOfReach, progressOf, unzip } from '../storage/index.ts'
import { Refusal } from './outcome.ts'

/** What is known of an archive before it is unpacked. */
export interface Survey {
  metadata: BackupMetadata
  /** Files and folders. */
  entries: number
  /** What they take on the disk. */
  bytes: number
}

const LARGEST_METADATA = 1_000_000
/** An archive that unpacks to more than this and to a hundred times its own size was made to fill the disk. */
const HARMLESS_BYTES = 100_000_000
const MOST_GROWTH = 100

/** Refuses what is no backup. */
export async function survey(path: string): Promise<Survey> {
  try {
    return await read(path)
  } catch (error) {
    if (error instanceof Refusal || isOutOfReach(error)) throw error
    throw new Refusal(told.noBackup)
  }
}

async function read(path: string): Promise<Survey> {
  let metadata: BackupMetadata | undefined
  let entries = 0
  let bytes = 0
  for await (const { name, entry, archive } of entriesOf(path)) {
    entries += 1
    bytes += entry.uncompressedSize
    if (name === 'backup-info.json' && !metadata && entry.uncompressedSize <= LARGEST_METADATA) {
      metadata = JSON.parse(await text(await archive.openReadStreamPromise(entry)))
    }
  }
  const isBomb = bytes > HARMLESS_BYTES && bytes > MOST_GROWTH * (await stat(path)).size
  if (!metadata || isBomb) throw new Refusal(told.noBackup)
  return { metadata, entries, bytes }
}

/** Unpacks the account's files into a folder. */
export async function unpack(
  path: string,
  folder: string,
  { entries, bytes }: Survey,
  tell: (share: number) => void,
): Promise<void> {
  if (!(await hasRoomFor(folder, bytes))) throw new Refusal(told.noSpace)
  await unzip(path, 'instance/', folder, progressOf(bytes + entries * BYTES_PER_FILE, tell))
}
