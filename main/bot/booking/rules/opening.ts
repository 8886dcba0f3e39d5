import type { Weekday } from '../../../../shared/settings.ts'
import { settings } from '../../../state.ts'
import type { BookingCheckResult, WorkingDay, WorkingTime } from '../types.ts'
import { saoPauloToday } from './clock.ts'
import { transformarDataEmYMD } from './dates.ts'

// Each rule comes twice: with the owner's settings, and with what Tavrel says of the business.
// Starts are the ISO texts of `criarDataISO`. Their digits are São Paulo's time and are read as they stand. Only the start
// counts: a booking may run into a break or past the end of the day.

const weekdays: Weekday[] = ['domingo', 'segunda', 'terca', 'quarta', 'quinta', 'sexta', 'sabado']

/** Tavrel counts from Sunday, which is 1. */
const numberOf = (weekday: Weekday): number => weekdays.indexOf(weekday) + 1
const nameOf = (weekday: Weekday): string => weekday.charAt(0).toUpperCase() + weekday.slice(1)

const refusal = (mensagem: string): BookingCheckResult => ({ success: false, mensagem })

/** `data` is a day that exists, "DD/MM/YYYY". */
export function verificarDisponibilidadeData(data: string, instanceId: string): BookingCheckResult {
  const date = transformarDataEmYMD(data)!
  if (date < saoPauloToday())
    return refusal('Não é possível agendar para datas passadas. Informe uma nova data para prosseguirmos.')
  const open = activeDays(instanceId)
  const weekday = weekdayOf(date)
  if (open.includes(weekday)) return { success: true }
  const lines = open.map(day => `${numberOf(day)} - ${nameOf(day)}`)
  return refusal(`Não atendemos ${weekday}s. Dias disponíveis:\n${lines.join('\n')}`)
}

/** `data` is a day that exists, "DD/MM/YYYY". */
export function verificarDisponibilidadeDataTavrel(
  data: string,
  workingDays: WorkingDay[],
  holidays: string[],
  staffId: unknown,
): BookingCheckResult {
  logRequest(data, workingDays, holidays, staffId)
  const date = transformarDataEmYMD(data)!
  if (date < saoPauloToday())
    return refusal('Não é possível agendar para datas passadas. Informe uma nova data para prosseguir.')
  return closedDay(date, shiftsOf(staffId, workingDays), holidays) ?? { success: true }
}

export function verificarDisponibilidadeDataHora(inicioISO: string, instanceId: string): BookingCheckResult {
  if (Date.parse(inicioISO) < Date.now())
    return refusal('Não é possível agendar para datas/horários passados. Informe uma nova data para prosseguirmos.')
  const { weekday, time } = partsOf(inicioISO)
  const open = activeDays(instanceId)
  if (!open.includes(weekday)) {
    const lines = open.map(day => ` - ${nameOf(day)}\n`)
    return refusal(
      `Não atendemos ${weekday}s. Dias disponíveis:\n${lines.join('')}` +
        'Escolha uma data que seja em um dia da lista acima, digitando, por exemplo: 25/03/2025. ' +
        'Para sair do modo de agendamento, escreva sair.',
    )
  }
  const { inicio, fim } = settings.get(instanceId)!.HORARIOS[weekday]
  if (isWithin(time, inicio, fim)) return { success: true }
  return refusal(`O horário pedido está fora do expediente desse dia: ${inicio} às ${fim}. Informe outro horário!`)
}

export function verificarDisponibilidadeDataHoraTavrel(
  inicioISO: string,
  workingDays: WorkingDay[],
  holidays: string[],
  staffId: unknown,
): BookingCheckResult {
  logRequest(inicioISO, workingDays, holidays, staffId)
  if (Date.parse(inicioISO) < Date.now())
    return refusal('Não é possível agendar para datas/horários passados. Informe uma nova data.')
  const { date, weekday, time } = partsOf(inicioISO)
  const shifts = shiftsOf(staffId, workingDays)
  const closed = closedDay(date, shifts, holidays)
  if (closed) return closed
  const { start = '', end = '' } = shifts.find(shift => Number(shift.day) === numberOf(weekday))!
  if (isWithin(time, start, end)) return { success: true }
  return refusal(`O pedido está fora do horário de atendimento (${start} às ${end})`)
}

export function verificarSeEstaNoHorarioDePausa(inicioISO: string, instanceId: string): BookingCheckResult {
  const { weekday, time } = partsOf(inicioISO)
  const { inicio, fim } = settings.get(instanceId)!.HORARIOS_PAUSA[weekday]
  if (!inicio || !fim || (inicio === ':' && fim === ':'))
    return { success: true, emPausa: false, mensagem: 'Não há horário de pausa configurado para esse dia.' }
  return breakVerdict(time, inicio, fim)
}

/** The first break of a weekday counts for the whole business. */
export function verificarSeEstaNoHorarioDePausaTavrel(
  inicioISO: string,
  workingTimes: WorkingTime[],
): BookingCheckResult {
  const { weekday, time } = partsOf(inicioISO)
  const pause = workingTimes.find(({ day }) => day === numberOf(weekday))
  if (!pause) return { success: true, emPausa: false, mensagem: 'Nenhum horário de pausa configurado para esse dia.' }
  return breakVerdict(time, pause.start, pause.end)
}

function breakVerdict(time: string, start: string, end: string): BookingCheckResult {
  if (!isWithin(time, start, end)) return { success: true, emPausa: false, mensagem: 'Fora do horário de pausa.' }
  const mensagem = `Estamos em pausa das ${start} até ${end}. Por favor, escolha outro horário.`
  return { success: false, emPausa: true, mensagem }
}

function activeDays(instanceId: string): Weekday[] {
  const { DIAS_ATIVOS } = settings.get(instanceId)!
  return weekdays.filter(day => DIAS_ATIVOS[day])
}

/** When a staff member works; a row without a start is a day off. */
const shiftsOf = (staffId: unknown, workingDays: WorkingDay[]): WorkingDay[] =>
  workingDays.filter(({ staff_id, start }) => staff_id === staffId && start !== undefined)

/** The refusal of a holiday or of a day on which the staff member does not work. */
function closedDay(date: string, shifts: WorkingDay[], holidays: string[]): BookingCheckResult | undefined {
  // Tavrel writes the 5th of March as "2026-3-5".
  if (holidays.includes(date.split('-').map(Number).join('-')))
    return refusal('Essa data é um feriado. Escolha outra data.')
  const numbers = shifts.map(({ day }) => Number(day))
  const open = weekdays.filter(day => numbers.includes(numberOf(day)))
  const weekday = weekdayOf(date)
  if (open.includes(weekday)) return undefined
  return refusal(`Não atendemos aos ${weekday}. Dias disponíveis:\n${open.map(nameOf).join('\n')}`)
}

function partsOf(inicioISO: string): { date: string; weekday: Weekday; time: string } {
  const date = inicioISO.slice(0, 10)
  return { date, weekday: weekdayOf(date), time: inicioISO.slice(11, 16) }
}

/** `date` is "YYYY-MM-DD". */
const weekdayOf = (date: string): Weekday => weekdays[new Date(date).getUTCDay()]!

const isWithin = (time: string, from: string, to: string): boolean => isFrom(time, from) && isFrom(to, time)

/** Whether a time "HH:MM" is as late as another. An empty one is hour 0 without a minute, which no minute reaches. */
function isFrom(time: string, other: string): boolean {
  const [hour, minute] = time.split(':').map(Number)
  const [otherHour, otherMinute] = other.split(':').map(Number)
  return hour! > otherHour! || (hour === otherHour && minute! >= otherMinute!)
}

function logRequest(requested: string, workingDays: WorkingDay[], holidays: string[], staffId: unknown): void {
  console.log('Verificando a data:', requested)
  console.log('Working days:', workingDays)
  console.log('Holidays:', holidays)
  console.log('Staff ID:', staffId)
}
