import type { Weekday } from '../../../../shared/settings.ts'
import { tomorrow } from '../rules/dates.ts'
import type { Texts } from './portuguese.ts'

const days: Record<Weekday, string> = {
  domingo: 'Sunday',
  segunda: 'Monday',
  terca: 'Tuesday',
  quarta: 'Wednesday',
  quinta: 'Thursday',
  sexta: 'Friday',
  sabado: 'Saturday',
}

const options = `1] Book an appointment
2] See my appointments
3] Cancel an appointment
4] Reschedule an appointment`

const chooseAgain = `Type the number of the option that you want:\n\n${options}\n\nTo leave, write *exit*.`

export const english: Texts = {
  googleMenu: `
Hello! I am the booking assistant. 😊 Type the number of the option that you want:

${options}

If you want to leave, just write *exit*.`,
  tavrelMenu: `Let’s get your appointment sorted! 😊

Type the number of the option that you want:

${options.replace(/^/gm, '[')}

If you want to leave the booking, just write *exit*.`,
  notUnderstood: `Sorry, I did not understand. ${chooseAgain}`,
  backToMenu: `All right, nothing was changed. ${chooseAgain}`,
  unknownCustomer: `There are no appointments with your number yet. ${chooseAgain}`,

  askMode: 'Where would you like to book? Type the number:\n\n1 - On the Quendra page\n2 - Here on WhatsApp',
  askPhone: 'WhatsApp does not show your number. What is your phone number, with the country code?',
  invalidPhone:
    'This phone number does not look complete. Please type it again with the country code, for example +351 912 345 678.',
  askName: 'You are not registered yet, so let’s do that now. What is your name?',
  askEmail: 'And what is your email address?',
  invalidEmail: 'This email address does not look complete. Please type it again, for example name@example.com.',
  noEmail: 'Without an email address I cannot register you here. Someone from our team will talk to you soon.',
  noEmailAlone:
    'Without an email address I cannot register you here. If someone in your family has one, please start again with it.',
  askPassword: 'Now choose a password for your registration and type it here.',
  typePassword: 'The password has to be typed. Please write it in a text message.',
  whatPassword:
    'You need the password to see your appointments on Quendra. Make one up and type nothing else here, or write *exit*.',
  refusedPassword: 'The registration was not accepted with this password. Please type another one, or write *exit*.',
  notRegistered: 'I could not register you. Please try again later.',
  whichStaff: list => `Who would you like to book with? Type the number:\n\n${list}`,
  whichService: list => `Which service would you like to book? Type the number:\n\n${list}`,
  notOnList: 'I could not find this option. Type a number from the list, or write *exit*.',
  noStaff: 'There is nobody available at the moment. Sorry!',
  noServices: 'There is no service to book at the moment. Sorry!',
  with: (what, whom) => `${what} with ${whom}`,

  askDate: () => `For which day? Type it as DD/MM/YYYY, for example ${tomorrow()}.`,
  invalidDate: () => `I did not recognise this date. Type the day as DD/MM/YYYY, for example ${tomorrow()}.`,
  pastDate: 'Bookings for past dates are not possible. Please give another date so that we can go on.',
  pastTime: 'Bookings for past dates or times are not possible. Please give another date so that we can go on.',
  holiday: 'This date is a holiday. Please choose another one.',
  closedOn: (day, open, whose) =>
    `${whose ? `${whose} does not work` : 'We are closed'} on ${days[day]}s. Available days:\n${open.map(([number, day]) => `${number} - ${days[day]}`).join('\n')}`,
  week: hours =>
    `These are our hours:\n${hours.map(([day, { inicio, fim }]) => `${days[day]}: ${inicio} to ${fim}`).join('\n')}`,
  hours: ({ inicio, fim }, pause) =>
    `We are open from ${inicio} to ${fim}${pause ? `, with a break from ${pause.inicio} to ${pause.fim}` : ''}.`,
  freeHours: hours => `Free times: ${hours}.`,
  askTime: 'What time suits you best? For example: 09:00. To leave the booking, just write *exit*.',
  invalidTime: 'I did not recognise this time. Type it as HH:mm, for example 14:30.',
  outsideHours: ({ inicio, fim }) =>
    `This time is outside our hours on that day: ${inicio} to ${fim}. Please give another time!`,
  inBreak: ({ inicio, fim }) => `We have a break from ${inicio} to ${fim}. Please choose another time.`,
  tooFar: limit =>
    `This date is too far away: we book up to ${limit} ahead. Type a nearer date as DD/MM/YYYY, for example ${tomorrow()}.`,
  tooSoon: limit =>
    `Appointments are booked at least ${limit} in advance. Please choose another date and time.\n\nType the date as DD/MM/YYYY, for example ${tomorrow()}.`,
  taken: hour => `${hour} is not available. Please choose another time.`,
  full: 'This day is fully booked. Which other day would you prefer?',
  colleaguesFree: (names, hour) =>
    `${hour ? `At ${hour}` : 'On that day'} you can still book with ${names}. If you like, just write the name.`,
  whichColleague: names => `No problem! Who would you prefer: ${names}?`,
  otherDay: 'No problem! Which other day and time would you prefer?',
  sameTime: 'That is the time that you already have. Which other day and time would you like instead?',
  tooEarlyAgain: pause =>
    `You have just booked, and another booking is only possible after ${pause}. Please try again after that.`,

  askDetail: label => `To finish, I just need one more thing: *${label}*.`,
  askNote: 'Would you like to add a note to the appointment? If so, just write it. If not, reply *no*.',
  note: 'Note',
  noteIsOptional: 'Without a reply within 10 minutes, I will book without a note.',
  askNoteItself: 'Please write your note.',
  booked: ({ day, hour, meetLink = '' }) =>
    `Done, your appointment is confirmed for ${day} at ${hour}! ✅ ${meetLink}`.trim(),
  onlyFirst: 'I have only booked this one. To book the next one, just write!',
  notBooked: 'Sorry, I could not make the booking. Please try again later.',

  appointment: 'Appointment',
  appointments: list => list,
  noAppointments: number => `I found no future appointments for the number ${number}.`,
  staffLooks: 'If you booked with one of our team, they will check and get back to you.',
  hidesNumber:
    'WhatsApp hides your number, and without it I find no appointments of yours. Someone from our team will talk to you soon.',
  hidesNumberAlone:
    'WhatsApp hides your number, and without it I find no appointments of yours. If you have one, please check with the shop.',
  hiddenNumber: page =>
    `WhatsApp hides your number, and without it I cannot show your appointments here. You can see, change and cancel all of them at ${page}, with the email address and the password of your registration.`,
  invalidChoice:
    'I could not find this number on the list. Type the number of one of the appointments, or 0 to go back to the menu.',
  oneByOne: 'One at a time, please. Type the number of the first one; for the next one, just write again afterwards.',
  choiceGone:
    'I can no longer find the appointment that you chose. If you still want to change something, please start again.',

  whichToCancel: list => `${list}\n\nType the number of the appointment to cancel, or 0 to go back to the menu.`,
  confirmCancelling: appointment =>
    `Are you sure that you want to cancel this appointment?\n${appointment}\n\nReply *YES* to cancel it or *NO* to keep it.`,
  cancelled: 'Done, your appointment has been cancelled. ✅',
  notCancelled: 'I could not cancel the appointment: it is still booked. Please try again later.',
  cancellingDropped: 'All right, your appointment is still booked.',
  doubtful:
    'I have asked for the cancellation, but the appointment still shows in the calendar. Our team will check it and get back to you.',
  doubtfulAlone:
    'I have asked for the cancellation, but the appointment still shows in the calendar. Please look again in a little while.',

  whichToMove: list => `${list}\n\nType the number of the appointment to reschedule, or 0 to go back to the menu.`,
  askNewDate: appointment =>
    `You chose this appointment:\n\n${appointment}\n\nWhich day would you like instead? Type the new date (DD/MM/YYYY).`,
  confirmMove: appointment =>
    `Are you sure that you want to move the appointment to the new date and time?\n${appointment}\n\nReply *YES* to move it or *NO* to leave it as it is.`,
  moved: 'Done, your appointment has been changed! ✅',
  notMoved: 'I could not move the appointment: it stays at its old time.',
  moveDropped: 'All right, your appointment stays as it was.',

  left: 'No problem, nothing has been booked or changed. If you need anything else, just write! 😊',
  unreachable:
    'I cannot reach the calendar right now. Please send your last message again in a little while, or write *exit*.',
  unavailable: 'It is not possible to book here at the moment. Someone from our team will talk to you soon.',
  closed: 'It is not possible to book here at the moment. Sorry!',
}
