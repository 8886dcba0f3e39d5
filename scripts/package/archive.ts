import { createWriteStream, readdirSync, statSync } from 'node:fs'
import { join, relative, sep } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'

/** Writes what a folder holds into a ZIP file. What may be run here may be run where it is unpacked. */
export async function archive(folder: string, path: string, { compress = true } = {}): Promise<void> {
  const zip = new ZipFile()
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (entry.isDirectory()) continue
    const file = join(entry.parentPath, entry.name)
    const mode = statSync(file).mode & 0o100 ? 0o100755 : 0o100644
    zip.addFile(file, relative(folder, file).replaceAll(sep, '/'), { mode, compress })
  }
  zip.end()
  await pipeline(zip.outputStream, createWriteStream(path))
}
