import { existsSync } from 'node:fs'
import { told } from '../../shared/told.ts'
import { settings } from '../state.ts'
import { getAuthDir, getCampanhasFilePath, getFollowUpFilePath, move, readJson, writeJson } from '../storage/index.ts'
import { whileDisconnected } from './chats.ts'
import { Refusal } from './outcome.ts'

interface Names {
  oldInstanceName: string
  newInstanceName: string
}

/** Gives an account another name, which is its folder's. */
export async function renameInstance(names: Names): Promise<Names> {
  const { oldInstanceName, newInstanceName } = names
  const folder = getAuthDir(oldInstanceName)
  const newFolder = getAuthDir(newInstanceName)
  if (existsSync(newFolder)) throw new Refusal(told.nameTaken)
  await whileDisconnected(oldInstanceName, () => takeName(folder, newFolder, names), newInstanceName)
  return names
}

function takeName(folder: string, newFolder: string, names: Names): void {
  const { oldInstanceName, newInstanceName } = names
  move(folder, newFolder)
  const record = settings.get(oldInstanceName)
  settings.delete(oldInstanceName)
  settings.delete(newInstanceName)
  if (record) settings.set(newInstanceName, record)
  for (const path of [getCampanhasFilePath(newInstanceName), getFollowUpFilePath(newInstanceName)]) {
    restamp(path, names)
  }
}

/** Campaigns and follow-ups name the account that they run for. */
function restamp(path: string, { oldInstanceName, newInstanceName }: Names): void {
  if (!existsSync(path)) return
  try {
    const records = readJson(path)
    if (!Array.isArray(records)) return
    const moved = records.filter(record => record?.instanceId === oldInstanceName)
    for (const record of moved) record.instanceId = newInstanceName
    if (moved.length > 0) writeJson(path, records, 2)
  } catch (error) {
    console.error(`❌ ${path} continua com o nome antigo da instância:`, error)
  }
}
