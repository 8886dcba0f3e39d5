import { byLanguage } from '../../util/index.ts'

/** Why nobody can book. */
export type ClosedReason =
  'unknownToGoogle' | 'noGoogleAccount' | 'refusedByGoogle' | 'unknownAddress' | 'noTavrelAccount' | 'noBusiness'

const portuguese = {
  customer: (name: string, number: string) => `Cliente: ${name}, número: ${number},`,
  booked: (day: string, hour: string) => `agendou um horário para o dia ${day} às ${hour}.`,
  moved: 'alterou um agendamento.',
  cancelled: (title: string) => `cancelou o agendamento *${title}*.`,
  cancelledAt: (title: string, day: string, hour: string) =>
    `cancelou o agendamento *${title}*, que estava marcado para ${day} às ${hour}.`,
  stillShown: (appointment: string) =>
    `Um cliente cancelou ${appointment}, que ainda aparece na agenda. Confira, por favor.`,
  waits: 'Um cliente quer marcar ou mudar um horário e espera por vocês.',
  noEmail: 'Um cliente quer marcar um horário e não tem e-mail para o cadastro no Quendra. Ele espera por vocês.',
  hidesNumber: 'Um cliente pergunta por um agendamento, e o WhatsApp esconde o número dele. Ele espera por vocês.',
  notFound:
    'Um cliente pergunta por um agendamento, e na agenda não há nenhum com o número dele. Confira e fale com ele, por favor.',
  stopsHalfway: 'Um cliente queria marcar, mudar ou cancelar um horário e parou no meio. Confira com ele, por favor.',
  closed: (account: string) => `A agenda da conta ${account} não recebe agendamentos:`,
  noCalendar: 'Não há agenda para os agendamentos:',
  reasons: {
    unknownToGoogle: 'este Pexaro ainda não está registrado no Google.',
    noGoogleAccount: 'vincule uma conta Google no Pexaro, em “Agendamento”.',
    refusedByGoogle: 'o Google não deixa mais o Pexaro entrar. Vincule a conta de novo no Pexaro, em “Agendamento”.',
    unknownAddress: 'falta dizer a este Pexaro onde fica o Quendra.',
    noTavrelAccount: 'escolha uma conta do Quendra no Pexaro, em “Agendamento”.',
    noBusiness: 'o Quendra não encontra nenhum negócio nela. Revise a conta no Pexaro, em “Agendamento”.',
  } satisfies Record<ClosedReason, string>,
}

type StaffTexts = typeof portuguese

const english: StaffTexts = {
  customer: (name, number) => `Customer: ${name}, number: ${number},`,
  booked: (day, hour) => `has booked an appointment for ${day} at ${hour}.`,
  moved: 'has changed an appointment.',
  cancelled: title => `has cancelled the appointment *${title}*.`,
  cancelledAt: (title, day, hour) =>
    `has cancelled the appointment *${title}*, which was booked for ${day} at ${hour}.`,
  stillShown: appointment =>
    `A customer has cancelled ${appointment}, which still shows in the calendar. Please check it.`,
  waits: 'A customer wants to book or change an appointment and is waiting for you.',
  noEmail: 'A customer wants to book and has no email address for Quendra. They are waiting for you.',
  hidesNumber: 'A customer asks about an appointment, and WhatsApp hides their number. They are waiting for you.',
  notFound:
    'A customer asks about an appointment, and the calendar has none with their number. Please check and reply.',
  stopsHalfway: 'A customer wanted to make, move or cancel an appointment and stopped halfway. Please check with them.',
  closed: account => `The calendar of the account ${account} takes no bookings:`,
  noCalendar: 'There is no calendar for the bookings:',
  reasons: {
    unknownToGoogle: 'this Pexaro is not registered with Google yet.',
    noGoogleAccount: 'link a Google account in Pexaro, under “Appointments”.',
    refusedByGoogle: 'Google no longer lets Pexaro in. Link the account again in Pexaro, under “Appointments”.',
    unknownAddress: 'this Pexaro has not been told where Quendra is.',
    noTavrelAccount: 'choose a Quendra account in Pexaro, under “Appointments”.',
    noBusiness: 'Quendra finds no business in it. Check the account in Pexaro, under “Appointments”.',
  },
}

const spanish: StaffTexts = {
  customer: (name, number) => `Cliente: ${name}, número: ${number},`,
  booked: (day, hour) => `reservó una cita para el ${day} a las ${hour}.`,
  moved: 'cambió una cita.',
  cancelled: title => `canceló la cita *${title}*.`,
  cancelledAt: (title, day, hour) => `canceló la cita *${title}*, que estaba reservada para el ${day} a las ${hour}.`,
  stillShown: appointment =>
    `Un cliente canceló ${appointment}, que todavía aparece en la agenda. Revísalo, por favor.`,
  waits: 'Un cliente quiere reservar o cambiar una cita y los espera.',
  noEmail: 'Un cliente quiere reservar y no tiene correo para el registro en Quendra. Los espera.',
  hidesNumber: 'Un cliente pregunta por una cita, y WhatsApp oculta su número. Los espera.',
  notFound:
    'Un cliente pregunta por una cita, y la agenda no tiene ninguna con su número. Revísenlo y respóndanle, por favor.',
  stopsHalfway:
    'Un cliente quería pedir, mover o cancelar una cita y se quedó a medias. Confírmenlo con él, por favor.',
  closed: account => `La agenda de la cuenta ${account} no recibe citas:`,
  noCalendar: 'No hay agenda para las citas:',
  reasons: {
    unknownToGoogle: 'este Pexaro todavía no está registrado en Google.',
    noGoogleAccount: 'vincula una cuenta de Google en Pexaro, en “Citas”.',
    refusedByGoogle: 'Google ya no deja entrar a Pexaro. Vincula la cuenta de nuevo en Pexaro, en “Citas”.',
    unknownAddress: 'falta decirle a este Pexaro dónde está Quendra.',
    noTavrelAccount: 'elige una cuenta de Quendra en Pexaro, en “Citas”.',
    noBusiness: 'Quendra no encuentra ningún negocio en ella. Revisa la cuenta en Pexaro, en “Citas”.',
  },
}

/** What the staff reads of those who book. */
export const staffTextsOf = byLanguage({ pt: portuguese, en: english, es: spanish })
