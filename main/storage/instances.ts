import { existsSync, readdirSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { writeJson } from './json.ts'
import { getAgendamentoFilePath, homeFolder, INSTANCE_FOLDER } from './paths.ts'

/** The instances among the names in the home folder. */
const instancesIn = (names: string[]): string[] =>
  names
    .filter(name => name.startsWith(INSTANCE_FOLDER))
    .map(name => (name === INSTANCE_FOLDER ? 'default' : name.replace(`${INSTANCE_FOLDER}-`, '')))

export function getAllInstances(): string[] {
  try {
    return instancesIn(readdirSync(homeFolder()))
  } catch (error) {
    console.error('❌ Erro ao listar as instâncias:', error)
    return []
  }
}

/** The same list, read without holding anything up. */
export async function listInstances(): Promise<string[]> {
  try {
    return instancesIn(await readdir(homeFolder()))
  } catch {
    return []
  }
}

/** Forgets the bookings in progress of one instance. */
export function clearAgendamentoJson(instanceId: string): void {
  const path = getAgendamentoFilePath(instanceId)
  if (existsSync(path)) writeJson(path, {})
}

export function clearAllAgendamentos(): void {
  for (const instanceId of getAllInstances()) {
    try {
      clearAgendamentoJson(instanceId)
      console.log(`🗓️ Agendamentos reiniciados na instância: ${instanceId}`)
    } catch (error) {
      console.error(`❌ Erro ao reiniciar os agendamentos da instância ${instanceId}:`, error)
    }
  }
}
