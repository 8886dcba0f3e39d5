import { existsSync, readdirSync } from 'node:fs'
import { FIRST_INSTANCE } from '../../shared/instances.ts'
import { writeJson } from './json.ts'
import { getAgendamentoFilePath, homeFolder, INSTANCE_FOLDER } from './paths.ts'

/** The accounts whose folders lie in the home folder, each before the copies that somebody has made of its folder. */
export function getAllInstances(): string[] {
  try {
    const folders = readdirSync(homeFolder())
      .filter(name => name.startsWith(INSTANCE_FOLDER))
      .sort()
    return folders.map(name => (name === INSTANCE_FOLDER ? FIRST_INSTANCE : name.replace(`${INSTANCE_FOLDER}-`, '')))
  } catch (error) {
    console.error('❌ Erro ao listar as instâncias:', error)
    return []
  }
}

/** Forgets the bookings in progress of one account. */
function clearAgendamentoJson(instanceId: string): void {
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
