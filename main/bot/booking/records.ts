import { existsSync } from 'node:fs'
import { clearAgendamentoJson, getAgendamentoFilePath, readJson, writeJson } from '../../storage/index.ts'
import { ChatMap } from '../chat/index.ts'
import type { Booking } from './types.ts'

/** A dialogue as `agendamento.json` shows it to the owner's other programs. */
interface AppointmentRecord extends Pick<Booking, 'etapa' | 'data' | 'hora' | 'observação'> {
  cliente: string
  ultimaInteracao: string
}

/** The chats that are in the dialogue. Their file follows each change and is never read back: a start clears it. */
class Bookings extends ChatMap<Booking> {
  override set(instanceId: string, chatId: string, booking: Booking): void {
    super.set(instanceId, chatId, booking)
    const { etapa, data, hora, observação } = booking
    const ultimaInteracao = new Date().toISOString()
    rewrite(instanceId, chatId, { cliente: chatId, etapa, data, hora, observação, ultimaInteracao })
  }

  override delete(instanceId: string, chatId: string): void {
    super.delete(instanceId, chatId)
    rewrite(instanceId, chatId)
  }

  override deleteInstance(instanceId: string): void {
    super.deleteInstance(instanceId)
    saving(() => clearAgendamentoJson(instanceId))
  }
}

export const bookings = new Bookings()

/** A file that cannot be written costs no customer the answer. */
function saving(work: () => void): void {
  try {
    work()
  } catch (error) {
    console.error('❌ Erro ao gravar os agendamentos em andamento:', error)
  }
}

/** Puts a chat's record into the file, or takes it out. */
const rewrite = (instanceId: string, chatId: string, record?: AppointmentRecord): void =>
  saving(() => {
    const path = getAgendamentoFilePath(instanceId)
    const records = recordsIn(path)
    const place = records.findIndex(({ cliente }) => cliente === chatId)
    if (place < 0 && !record) return
    records.splice(place < 0 ? records.length : place, 1, ...(record ? [record] : []))
    writeJson(path, records, 2)
  })

function recordsIn(path: string): AppointmentRecord[] {
  if (!existsSync(path)) return []
  try {
    const content = readJson(path)
    return Array.isArray(content) ? content : []
  } catch {
    return []
  }
}
