import { newSettings } from '../../../shared/defaults.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import type { World } from '../../../simulator/index.ts'
import { voiceNote } from '../../../simulator/services/index.ts'
import { createWorld } from '../../../simulator/testing.ts'

const { CAMPOS, DIAS_ATIVOS, HORARIOS } = newSettings()
const onWorkdays = <T>(value: T) => ({ segunda: value, terca: value, quarta: value, quinta: value, sexta: value })

export const google = {
  CONTAS_GOOGLE: [{ email: 'loja@gmail.com', acessToken: '', refreshToken: 'key-loja@gmail.com' }],
  CONTA_GOOGLE_SELECIONADA: 'loja@gmail.com',
}

export const tavrel = {
  TIPO_CALENDARIO: 'tavrel',
  CONTAS_TAVREL: [{ email: 'loja@example.com' }],
  CONTA_TAVREL_SELECIONADA: 'loja@example.com',
} satisfies Partial<InstanceSettings>

/** An event in Google's calendar on a day of January. */
export const eventOn = (day: number, start: string, end: string, summary = '') => ({
  summary,
  start: { dateTime: `2027-01-${String(day).padStart(2, '0')}T${start}:00-03:00` },
  end: { dateTime: `2027-01-${String(day).padStart(2, '0')}T${end}:00-03:00` },
})

export const shops: [calendar: string, Partial<InstanceSettings>][] = [
  ['Google', google],
  ['Tavrel', tavrel],
]

/** A hairdresser's that asks for nothing but the customer's name, with one of the calendars. */
export async function createShop(calendar: Partial<InstanceSettings>) {
  const world = await createWorld({
    settings: {
      OPENAI_KEY: 'key',
      AGENDAMENTO_FLAG: true,
      NOME_PADRAO_AGENDAMENTO: 'Corte',
      DIAS_ATIVOS: { ...DIAS_ATIVOS, ...onWorkdays(true) },
      HORARIOS: { ...HORARIOS, ...onWorkdays({ inicio: '09:00', fim: '18:00' }) },
      CAMPOS: { ...CAMPOS, empresa: false, assunto: false, email_cliente: false },
      ...calendar,
    },
  })
  world.bookings.customers = [{ id: 7, name: 'Ana', phone: '11988887777', email: 'ana@example.com' }]
  const isTavrel = calendar.TIPO_CALENDARIO === 'tavrel'
  const upToDay = ['Quero marcar um horário', '1', ...(isTavrel ? ['2', '2', '1'] : [])]
  return {
    world,
    ana: customerOf(world, '5511988887777', 'Ana'),
    /** "2027-01-14 15:00" */
    booked: () =>
      isTavrel
        ? world.bookings.appointments.map(({ date, time }) => `${date} ${time.slice(0, 5)}`)
        : world.calendar.events.map(({ start }) => start.dateTime!.slice(0, 16).replace('T', ' ')),
    upToNote: [...upToDay, '14/01/2027', '15:00', 'Ana Souza'],
  }
}

/** Somebody who waits for each answer before writing again. */
export function customerOf(world: World, number: string, name: string) {
  const phone = world.phone(number, name)
  const answerTo = async (...contents: Parameters<typeof phone.sends>[0][]) => {
    const heard = phone.received.length
    for (const content of contents) await phone.sends(content)
    await world.passes('40s')
    return phone.received.slice(heard).join('\n')
  }
  const writes = (...texts: string[]) => answerTo(...texts.map(text => ({ text })))
  const says = (text: string) => answerTo({ audio: voiceNote(text), ptt: true, mimetype: 'audio/ogg; codecs=opus' })
  return { writes, says, writesAll: oneByOne(writes), saysAll: oneByOne(says) }
}

/** Says one thing after another, and gives the answer to the last one. */
const oneByOne =
  (tells: (text: string) => Promise<string>) =>
  async (...texts: string[]) => {
    let answer = ''
    for (const text of texts) answer = await tells(text)
    return answer
  }
