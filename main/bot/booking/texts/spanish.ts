import type { Weekday } from '../../../../shared/settings.ts'
import { tomorrow } from '../rules/dates.ts'
import type { Texts } from './portuguese.ts'

const days: Record<Weekday, { one: string; all: string }> = {
  domingo: { one: 'Domingo', all: 'los domingos' },
  segunda: { one: 'Lunes', all: 'los lunes' },
  terca: { one: 'Martes', all: 'los martes' },
  quarta: { one: 'Miércoles', all: 'los miércoles' },
  quinta: { one: 'Jueves', all: 'los jueves' },
  sexta: { one: 'Viernes', all: 'los viernes' },
  sabado: { one: 'Sábado', all: 'los sábados' },
}

const options = `1] Reservar una cita
2] Consultar mis citas
3] Cancelar una cita
4] Cambiar una cita`

const chooseAgain = `Escribe el número de la opción que quieres:\n\n${options}\n\nPara salir, escribe *salir*.`

export const spanish: Texts = {
  googleMenu: `
¡Hola! Soy el asistente de citas. 😊 Escribe el número de la opción que quieres:

${options}

Si quieres salir, solo escribe *salir*.`,
  tavrelMenu: `¿Nos ocupamos de tu cita? 😊

Escribe el número de la opción que quieres:

${options.replace(/^/gm, '[')}

Si quieres salir de las citas, solo escribe *salir*.`,
  notUnderstood: `Disculpa, no entendí. ${chooseAgain}`,
  backToMenu: `Está bien, no se cambió nada. ${chooseAgain}`,
  unknownCustomer: `Todavía no hay citas con tu número. ${chooseAgain}`,

  askMode: '¿Dónde prefieres reservar? Escribe el número:\n\n1 - En la página de Quendra\n2 - Aquí por WhatsApp',
  askPhone: 'WhatsApp no muestra tu número. ¿Cuál es tu teléfono, con el código del país?',
  invalidPhone:
    'Ese teléfono no parece completo. Escríbelo de nuevo con el código del país, por favor, por ejemplo +34 612 345 678.',
  askName: 'Todavía no estás registrado, y lo hacemos ahora. ¿Cómo te llamas?',
  askEmail: '¿Y cuál es tu correo electrónico?',
  invalidEmail: 'Ese correo no parece completo. Escríbelo de nuevo, por favor, por ejemplo nombre@ejemplo.com.',
  noEmail:
    'Sin correo electrónico no puedo hacer tu registro por aquí. Pronto alguien de nuestro equipo hablará contigo.',
  noEmailAlone:
    'Sin correo electrónico no puedo hacer tu registro por aquí. Si alguien de tu familia tiene uno, comienza de nuevo con él, por favor.',
  askPassword: 'Ahora elige una contraseña para tu registro y escríbela aquí.',
  typePassword: 'La contraseña tiene que ir escrita. Envíala en un mensaje de texto, por favor.',
  whatPassword:
    'Con la contraseña entras en Quendra para ver tus citas. Elige una palabra y escribe solo eso aquí, o escribe *salir*.',
  refusedPassword: 'El registro no fue aceptado con esa contraseña. Escribe otra, por favor, o escribe *salir*.',
  notRegistered: 'No pude hacer tu registro. Inténtalo de nuevo más tarde, por favor.',
  whichStaff: list => `¿Con quién quieres reservar? Escribe el número:\n\n${list}`,
  whichService: list => `¿Qué servicio quieres reservar? Escribe el número:\n\n${list}`,
  notOnList: 'No encontré esa opción. Escribe un número de la lista, o escribe *salir*.',
  noStaff: 'En este momento no hay ningún profesional disponible. ¡Disculpa!',
  noServices: 'En este momento no hay ningún servicio para reservar. ¡Disculpa!',
  with: (what, whom) => `${what} con ${whom}`,

  askDate: () => `¿Para qué día? Por ejemplo: ${tomorrow()}.`,
  invalidDate: () => `No reconocí esa fecha. Escribe el día en el formato DD/MM/AAAA, por ejemplo ${tomorrow()}.`,
  pastDate: 'No es posible reservar para fechas pasadas. Indica otra fecha para continuar.',
  pastTime: 'No es posible reservar para fechas u horas pasadas. Indica otra fecha para continuar.',
  holiday: 'Esa fecha es un feriado. Elige otra fecha.',
  closedOn: (day, open, whose) =>
    `${whose ? `${whose} no atiende` : 'No atendemos'} ${days[day].all}. Días disponibles:\n${open.map(([number, day]) => `${number} - ${days[day].one}`).join('\n')}`,
  week: hours =>
    `Atendemos en estos horarios:\n${hours.map(([day, { inicio, fim }]) => `${days[day].one}: ${inicio} a ${fim}`).join('\n')}`,
  hours: ({ inicio, fim }, pause) =>
    `Atendemos de ${inicio} a ${fim}${pause ? `, con una pausa de ${pause.inicio} a ${pause.fim}` : ''}.`,
  freeHours: hours => `Horas libres: ${hours}.`,
  askTime: '¿Qué hora te queda mejor? Por ejemplo: 09:00. Para salir de las citas, solo escribe *salir*.',
  invalidTime: 'No reconocí esa hora. Escríbela en el formato HH:mm, por ejemplo 14:30.',
  outsideHours: ({ inicio, fim }) =>
    `La hora que pides está fuera del horario de ese día: ${inicio} a ${fim}. ¡Indica otra hora!`,
  inBreak: ({ inicio, fim }) => `Tenemos una pausa de ${inicio} a ${fim}. Por favor, elige otra hora.`,
  tooFar: limit =>
    `Esa fecha está fuera del plazo en que reservamos, que es de ${limit}. Escribe una fecha más próxima en el formato DD/MM/AAAA, por ejemplo ${tomorrow()}.`,
  tooSoon: limit =>
    `Las citas se reservan con al menos ${limit} de anticipación. Por favor, elige otra fecha y otra hora.\n\nEscribe la fecha en el formato DD/MM/AAAA, por ejemplo ${tomorrow()}.`,
  taken: hour => `El horario de las ${hour} no está disponible. Por favor, elige otro.`,
  full: 'Ese día ya está lleno. ¿Qué otro día prefieres?',
  colleaguesFree: (names, hour) =>
    `${hour ? `A las ${hour}` : 'Ese día'} todavía hay lugar con ${names}. Si prefieres, solo escribe el nombre.`,
  whichColleague: names => `¡Sin problema! ¿Con quién prefieres: ${names}?`,
  otherDay: '¡Sin problema! ¿Qué otro día y hora prefieres?',
  sameTime: 'Esa es la hora que ya tienes. ¿A qué otro día y hora la quieres cambiar?',
  tooEarlyAgain: pause =>
    `Acabas de reservar, y una nueva cita solo es posible después de ${pause}. Inténtalo de nuevo pasado ese tiempo.`,

  askDetail: label => `Para terminar, solo necesito un dato más: *${label}*.`,
  askNote: '¿Quieres agregar alguna nota a la cita? Si es así, solo escríbela. Si no, responde *no*.',
  note: 'Nota',
  noteIsOptional: 'Sin respuesta en 10 minutos, reservo sin nota.',
  askNoteItself: 'Puedes escribir tu nota.',
  booked: ({ day, hour, meetLink = '' }) =>
    `¡Listo, tu cita está confirmada para el ${day} a las ${hour}! ✅ ${meetLink}`.trim(),
  onlyFirst: 'Reservé solo esta cita. Para reservar la siguiente, ¡solo escríbeme!',
  notBooked: 'Disculpa, no pude hacer la reserva. Inténtalo de nuevo más tarde, por favor.',

  appointment: 'Cita',
  appointments: list => list,
  noAppointments: number => `No encontré ninguna cita futura para el número ${number}.`,
  staffLooks: 'Si reservaste con alguien de nuestro equipo, lo van a revisar y te escriben.',
  hidesNumber:
    'WhatsApp oculta tu número, y sin él no encuentro citas tuyas. Pronto alguien de nuestro equipo hablará contigo.',
  hidesNumberAlone:
    'WhatsApp oculta tu número, y sin él no encuentro citas tuyas. Si ya reservaste, confírmalo con la tienda, por favor.',
  hiddenNumber: page =>
    `WhatsApp oculta tu número, y sin él no puedo mostrar tus citas por aquí. Puedes ver, cambiar y cancelar todas en ${page}, con el correo y la contraseña de tu registro.`,
  invalidChoice: 'No encontré ese número en la lista. Escribe el número de una de las citas, o 0 para volver al menú.',
  oneByOne: 'Una cita a la vez, por favor. Escribe el número de la primera; para la siguiente, solo escríbeme después.',
  choiceGone: 'Ya no encuentro la cita que elegiste. Si todavía quieres cambiar algo, empieza de nuevo, por favor.',

  whichToCancel: list => `${list}\n\nEscribe el número de la cita que quieres cancelar, o 0 para volver al menú.`,
  confirmCancelling: appointment =>
    `¿Seguro que quieres cancelar esta cita?\n${appointment}\n\nResponde *SÍ* para cancelarla o *NO* para mantenerla.`,
  cancelled: 'Listo, tu cita fue cancelada. ✅',
  notCancelled: 'No pude cancelar la cita: sigue reservada. Inténtalo de nuevo más tarde, por favor.',
  cancellingDropped: 'Está bien, tu cita sigue reservada.',
  doubtful:
    'Pedí la cancelación, pero la cita todavía aparece en la agenda. Nuestro equipo va a revisarlo y te escribirá.',
  doubtfulAlone:
    'Pedí la cancelación, pero la cita todavía aparece en la agenda. Consúltala de nuevo en un rato, por favor.',

  whichToMove: list => `${list}\n\nEscribe el número de la cita que quieres cambiar, o 0 para volver al menú.`,
  askNewDate: appointment =>
    `Elegiste esta cita:\n\n${appointment}\n\n¿Para qué día la quieres cambiar? Escribe la nueva fecha (DD/MM/AAAA).`,
  confirmMove: appointment =>
    `¿Seguro que quieres cambiar la cita a la nueva fecha y hora?\n${appointment}\n\nResponde *SÍ* para cambiarla o *NO* para dejarla como está.`,
  moved: '¡Listo, tu cita fue cambiada! ✅',
  notMoved: 'No pude cambiar la cita: sigue en su hora de antes.',
  moveDropped: 'Está bien, tu cita sigue como estaba.',

  left: 'Está bien, salimos de las citas: no se reservó ni se cambió nada. Si necesitas algo más, ¡solo escribe! 😊',
  unreachable:
    'No pude acceder a la agenda ahora. Por favor, envía tu último mensaje de nuevo en un rato, o escribe *salir*.',
  unavailable: 'En este momento no es posible reservar por aquí. Pronto alguien de nuestro equipo hablará contigo.',
  closed: 'En este momento no es posible reservar por aquí. ¡Disculpa!',
}
