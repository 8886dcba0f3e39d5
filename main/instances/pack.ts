import { createWriteStream } from 'node:fs'
import { open, readdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { finished, pipeline } from 'node:stream/promises'
import type { BackupMetadata } from '../../shared/channels.ts'
import { BYTES_PER_FILE, move, progressOf } from '../storage/index.ts'

interface StoredFile {
  path: string
  /** The file's name in the archive. */
  name: string
  size: number
}

/** Writes a folder's files into one archive, which stands at its path once it is whole. */
export async function pack(
  folder: string,
  path: string,
  metadata: BackupMetadata,
  tell: (share: number) => void,
): Promise<void> {
  const files = await filesIn(folder, 'instance')
  const draft = `${path}.tmp`
  await rm(draft, { force: true })
  try {
    await writeArchive(draft, metadata, files, tell)
    move(draft, path)
  } catch (error) {
    await rm(draft, { force: true })
    throw error
  }
}

async function filesIn(folder: string, folderName: string): Promise<StoredFile[]> {
  const files: StoredFile[] = []
  for (const entry of await readdir(folder)) {
    const path = join(folder, entry)
    const name = `${folderName}/${entry}`
    const found = await stat(path).catch(unlessMissing)
    if (found?.isDirectory()) files.push(...(await filesIn(path, name)))
    else if (found?.isFile()) files.push({ path, name, size: found.size })
  }
  return files
}

async function writeArchive(
  path: string,
  metadata: BackupMetadata,
  files: StoredFile[],
  tell: (share: number) => void,
): Promise<void> {
  const { ZipFile } = await import('yazl')
  const archive = new ZipFile()
  const failure = new AbortController()
  const written = pipeline(archive.outputStream, createWriteStream(path, { mode: 0o600, flush: true }), {
    signal: failure.signal,
  })

  /** Adds one file after another, so that memory holds no more than a piece of one. */
  async function addFiles(): Promise<void> {
    const advance = progressOf(
      files.reduce((sum, { size }) => sum + size + BYTES_PER_FILE, 0),
      tell,
    )
    archive.addBuffer(Buffer.from(JSON.stringify(metadata, null, 2)), 'backup-info.json')
    for (const { path, name } of files) {
      // A connected account goes on writing: a file may have gone since.
      await using file = await open(path).catch(unlessMissing)
      if (file) {
        const stream = Readable.from(counted(file.createReadStream(), advance))
        // Photos, videos and documents hardly get smaller.
        archive.addReadStream(stream, name, { compress: false })
        await Promise.race([finished(stream), written]).finally(() => stream.destroy())
      }
      advance(BYTES_PER_FILE)
    }
    archive.end()
  }

  try {
    await Promise.all([addFiles(), written])
  } catch (error) {
    failure.abort()
    await written.catch(() => {})
    throw error
  }
}

async function* counted(content: Readable, advance: (bytes: number) => void) {
  for await (const piece of content) {
    advance(piece.length)
    yield piece
  }
}

function unlessMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== 'ENOENT') throw error
}
