import { readdirSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { closeToOthers, DRAFT, makeFolder } from './files.ts'
import { settleFolder } from './folders.ts'
import { getAllInstances } from './instances.ts'
import {
  applicationFolderPath,
  getArquivosDir,
  getArquivosDisparoInteligenteDir,
  getArquivosFollowUpDir,
  getAuthDir,
  homeFolder,
  isSpeechFile,
} from './paths.ts'

/** Ends what a crash cut off, and closes to other people what an earlier version or another program left open. */
export async function tidyUp(): Promise<void> {
  await attempt(applicationFolderPath(), tidyApplicationFolder)
  for (const instanceId of getAllInstances()) await attempt(instanceId, () => tidyInstance(instanceId))
}

async function tidyApplicationFolder(): Promise<void> {
  makeFolder(applicationFolderPath())
  for (const name of readdirSync(applicationFolderPath())) {
    const replaced = name.match(/^(.+)\.(new|old)$/)?.[1]
    if (replaced) await attempt(name, () => settleFolder(join(homeFolder(), replaced)))
  }
}

function tidyInstance(instanceId: string): void {
  const folder = getAuthDir(instanceId)
  if (!statSync(folder, { throwIfNoEntry: false })?.isDirectory()) return
  closeToOthers(folder)
  for (const folderOf of [getAuthDir, getArquivosDir, getArquivosFollowUpDir, getArquivosDisparoInteligenteDir]) {
    rmSync(join(folderOf(instanceId), DRAFT), { force: true })
  }
  for (const name of readdirSync(folder).filter(isSpeechFile)) rmSync(join(folder, name))
}

/** What cannot be tidied up stays as it is: the rest and the start go on. */
async function attempt(name: string, step: () => void | Promise<void>): Promise<void> {
  try {
    await step()
  } catch (error) {
    console.error(`❌ ${name} continua como estava:`, error)
  }
}
