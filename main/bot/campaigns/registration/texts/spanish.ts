import { REGISTRATION_WORD } from '../../../../../shared/campaigns.ts'
import type { Texts } from './portuguese.ts'

const numbersLookLikeThis = '5511999999999\n5521988888888'
const askForText = 'Escribe el texto del mensaje que enviará la campaña:'

export const spanish: Texts = {
  password: '📣 *Registro de campaña*\n\nEscribe la contraseña de campañas:',
  wrongPassword: `❌ Contraseña incorrecta. Para intentarlo de nuevo, escribe *${REGISTRATION_WORD}*.`,

  hasFile: '¿Esta campaña llevará un archivo?\nEscribe *sí* o *no*.',
  yesOrNo: 'Respuesta no válida. Escribe solo *sí* o *no*:',
  file: 'Envía el archivo de la campaña: una imagen (.png, .jpg), un video, un audio o un documento (PDF, .docx, .txt), de hasta 16 MB. Para dejarlo, escribe *cancelar*.',
  fileAgain:
    '❌ No llegó ningún archivo válido. Envía un documento (PDF, .docx, .txt), una imagen, un video o un audio, de hasta 16 MB, o escribe *cancelar*:',
  fileReceived: name => `✅ ¡Archivo "${name}" recibido y guardado!\n\n${askForText}`,

  text: askForText,
  textOption:
    '¿Cómo se debe enviar el texto?\n\n*1* - Enviar el mensaje exactamente como lo escribiste\n*2* - Crear una nueva versión del mensaje para cada contacto (recomendado)\n\nResponde con 1 o 2.',
  oneOrTwo: 'Opción no válida. Escribe *1* o *2*:',

  contacts: `Envía la lista de contactos, un número por línea, con código de país y de área:\n\n${numbersLookLikeThis}\n\nSi prefieres, envía una hoja de Excel con una columna de teléfonos. Para dejarlo, escribe *cancelar*.`,
  noContacts: `❌ No se encontró ningún contacto válido. Envía los números en este formato, uno por línea:\n\n${numbersLookLikeThis}\n\no una hoja de Excel con los contactos. Para dejarlo, escribe *cancelar*.`,
  checking: count => `🔎 Verificando en WhatsApp: ${count} ${count === 1 ? 'número' : 'números'}...`,
  noAccounts: 'Ninguno de los números tiene WhatsApp. Revísalos y envía la lista de nuevo, o escribe *cancelar*:',
  contactsFound: (received, found) =>
    `✅ ¡Contactos procesados!\n\n📊 Números recibidos: ${received}\n✅ Con WhatsApp: ${found}\n\nAhora envía la fecha y la hora en que debe comenzar el envío, en el formato *DD/MM/AAAA HH:MM*, por ejemplo 25/12/2029 14:30:`,

  startFaults: {
    format: '❌ Formato de fecha no válido. Usa, por ejemplo: 25/12/2029 14:30',
    day: '❌ Día no válido. Usa un día de 1 a 31.',
    month: '❌ Mes no válido. Usa un mes de 01 a 12.',
    year: '❌ Año no válido. Usa un año de 2024 a 2030.',
    hour: '❌ Hora no válida. Usa una hora de 00 a 23.',
    minute: '❌ Minutos no válidos. Usa minutos de 00 a 59.',
    calendar: '❌ Fecha no válida. Revisa si ese día existe en el mes.',
    past: '❌ La fecha y la hora deben estar en el futuro. Envía un momento posterior a ahora.',
  },

  pace: '✅ ¡Fecha y hora aceptadas!\n\n¿Cómo debe ser el ritmo del envío?\n\n*1* - Definir los intervalos manualmente\n*2* - Usar el modo conservador (recomendado)\n\nEl modo conservador espera un tiempo variable entre los mensajes y hace pausas más largas, para proteger tu número.',
  interval: 'Escribe el intervalo entre los mensajes, en segundos:',
  intervalAgain: 'Intervalo no válido. Escribe un número válido:',
  pause: '¿Después de cuántos mensajes debe haber una pausa?',
  pauseAgain: 'Número no válido. Escribe un número válido:',
  careful: {
    begin: (least, most) =>
      `🛡️ ¡Modo conservador activado! Configuración:\n\n• Intervalo variable entre los mensajes: ${least} a ${most} segundos\n\n*Pausas:*`,
    pause: (place, messages, [least, most]) =>
      `• Pausa ${place}: después de ${messages} mensajes, ${least === most ? least : `${least} a ${most}`} minutos`,
    end: '\n🔄 *La secuencia se repite hasta el final del envío.*',
  },

  summary: {
    title: 'Resumen de la campaña',
    file: 'Archivo',
    noFile: 'Sin archivo',
    text: 'Texto',
    option: 'Opción',
    varied: 'Variación por IA',
    asWritten: 'Texto fijo',
    contacts: count => `Lista: ${count} ${count === 1 ? 'contacto' : 'contactos'}`,
    start: 'Inicio',
    interval: seconds => `Intervalo: ${seconds} segundos`,
    pause: messages => `Pausa después de: ${messages} mensajes`,
    confirm:
      'Escribe *1* para confirmar la campaña o *2* para cancelarla y registrarla de nuevo, si algo no está bien.',
  },
  confirmAgain: 'Respuesta no válida. Escribe *1* para confirmar o *2* para cancelar.',
  risks: [
    '⚠️ *¡Atención!*\n',
    'Las campañas en WhatsApp están sujetas a las reglas de la plataforma, y el envío masivo trae riesgos para tu número. El sistema tiene protecciones contra ellos:',
    '• variación de los mensajes con IA',
    '• pausas entre los envíos',
    '• intervalos variables',
    '• verificación de los números antes del envío\n',
    'Estos cuidados reducen el riesgo, pero no lo eliminan por completo.\n',
    'Al continuar, *la responsabilidad de seguir adelante y de los envíos realizados es enteramente del usuario.*\n',
    '¿Quieres continuar con el envío? Responde solo *SÍ* o *NO*',
  ].join('\n'),

  saved: '✅ ¡Campaña registrada!',
  savedButOff:
    '✅ ¡Campaña registrada!\n\n⚠️ Solo comienza después de que actives "Campañas Inteligentes" en la pantalla de inicio de Pexaro.',
  notSaved: '❌ Hubo un error al guardar la campaña. Intenta registrarla de nuevo.',
  cancelled: 'El registro de la campaña fue cancelado.',
  tryAgain: '❌ Hubo un error. Envía tu última respuesta de nuevo:',
}
