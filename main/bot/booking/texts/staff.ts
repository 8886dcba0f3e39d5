import { byLanguage } from '../../util/index.ts'

/** The notices to the staff, each about one customer. */
export const staffTextsOf = byLanguage({
  pt: {
    customer: (name: string, number: string) => `Cliente: ${name}, número: ${number},`,
    time: (day: string, hour: string) => `${day} às ${hour}`,
    booked: (time: string) => `agendou um horário para o dia ${time}.`,
    moved: 'alterou um agendamento.',
    cancelled: (title: string, time: string) =>
      `cancelou o agendamento *${title}*${time && `, que estava marcado para ${time}`}.`,
  },
  en: {
    customer: (name, number) => `Customer: ${name}, number: ${number},`,
    time: (day, hour) => `${day} at ${hour}`,
    booked: time => `has booked an appointment for ${time}.`,
    moved: 'has changed an appointment.',
    cancelled: (title, time) => `has cancelled the appointment *${title}*${time && `, which was booked for ${time}`}.`,
  },
  es: {
    customer: (name, number) => `Cliente: ${name}, número: ${number},`,
    time: (day, hour) => `${day} a las ${hour}`,
    booked: time => `reservó una cita para el ${time}.`,
    moved: 'cambió una cita.',
    cancelled: (title, time) => `canceló la cita *${title}*${time && `, que estaba reservada para el ${time}`}.`,
  },
})
