import { existsSync } from 'node:fs'
import { clearAgendamentoJson, getAgendamentoFilePath, readJson, writeJson } from '../../storage/index.ts'
import { type ChatAddress, ResumableMap } from '../chat/index.ts'
import { shownDay } from './rules/dates.ts'
import type { Booking } from './types.ts'

/** A dialogue as `agendamento.json` shows it to the owner's other programs. */
interface AppointmentRecord extends Required<Pick<Booking, 'etapa' | 'data' | 'hora' | 'observação'>> {
  cliente: string
  ultimaInteracao: string
}

/** The chats that are in the dialogue. Their file follows each change and is never read back: a start clears it. */
class Bookings extends ResumableMap<Booking> {
  override set(chat: ChatAddress, booking: Booking): void {
    super.set(chat, booking)
    const { etapa, observação = '' } = booking
    const ultimaInteracao = new Date().toISOString()
    rewrite(chat, { cliente: chat.chatId, etapa, ...timeIn(booking), observação, ultimaInteracao })
  }

  override delete(chat: ChatAddress): void {
    super.delete(chat)
    rewrite(chat)
  }

  override leaves(chat: ChatAddress): void {
    super.leaves(chat)
    rewrite(chat)
  }

  override deleteInstance(instanceId: string): void {
    super.deleteInstance(instanceId)
    saving(() => clearAgendamentoJson(instanceId))
  }
}

export const bookings = new Bookings('agendamento')

/** The time of a new appointment; each calendar has always written the day in a form of its own. */
function timeIn({ etapa, tipoCalendario, data, hora }: Booking): Pick<AppointmentRecord, 'data' | 'hora'> {
  if (etapa.startsWith('remarcar')) return { data: '', hora: '' }
  return { data: tipoCalendario === 'google' ? shownDay(data) : data, hora }
}

/** A file that cannot be written costs no customer the answer. */
function saving(work: () => void): void {
  try {
    work()
  } catch (error) {
    console.error('❌ Erro ao gravar os agendamentos em andamento:', error)
  }
}

/** Puts a chat's record into the file, or takes it out. */
const rewrite = ({ instanceId, chatId }: ChatAddress, record?: AppointmentRecord): void =>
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
