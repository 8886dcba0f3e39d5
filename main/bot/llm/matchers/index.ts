import { findOut } from '../asking.ts'
import { NO_OPTION, questions } from '../questions.ts'
import { isAboutAppointments, isOnlyGreeting } from './booking.ts'
import { parseMatchReply, readSureReply } from './replies.ts'

interface MatchRequest {
  instanceId: string
  message: string
  /** The options by position; an empty one is never meant. */
  prompts: string[]
}

interface Matcher {
  /** Tells the model which messages mean an option. */
  asks: string
  /** The form in which the model says how sure it is. */
  form: string
  read(reply: string): number | undefined
}

const asNumber = { form: 'a certeza de 0 a 1, como em 2,0.95', read: readSureReply }
const asDecimals = { form: 'a certeza em dois dígitos, como em 2,95 para 95%', read: parseMatchReply }

/** Gives the position of the option that a message means; nothing where the model is not sure of any, or fails. */
function matcher({ asks, form, read }: Matcher) {
  return async ({ instanceId, message, prompts }: MatchRequest): Promise<number | undefined> => {
    if (!message) return undefined
    const list = prompts.flatMap((option, position) => (option ? `${position}: ${option}` : []))
    const instructions = `${questions.choice} ${asks}

${list.join('\n')}

Responda apenas com o número da opção, uma vírgula e ${form}. Se nenhuma corresponde claramente, responda ${NO_OPTION}.`
    const option = read((await findOut({ instanceId, instructions, text: message })) ?? '')
    // A model may name the number of an empty option.
    if (option === undefined || !prompts[option]) return undefined
    console.log(`🎯 "${message}" corresponde a: ${prompts[option]}`)
    return option
  }
}

/** The file of the owner's list that a message asks for. */
export const matchWithAI = matcher({
  asks: 'Só conta quem pede um arquivo, um documento ou uma informação.',
  ...asNumber,
})

/** The owner's intent that a message expresses. */
export const matchWithAIRESUMO = matcher({
  asks: 'Um cumprimento ou um agradecimento não corresponde a nenhuma.',
  ...asDecimals,
})

/** Whether a message asks for what the billing assistant does. */
export const matchWithAIASAAS = matcher({ asks: 'Só conta quem faz um pedido.', ...asDecimals })

const bookingInstructions = `${questions.booking} Responda apenas com o número:
1: agendar, marcar ou reservar um horário, ou perguntar se há vaga
2: saber que dia ou que horas é o horário que já tem
3: cancelar ou desmarcar um horário
4: reagendar, remarcar ou mudar um horário
0: nada disso, como um cumprimento, outro assunto ou "tá confirmado, né?" logo depois de marcar

Escolha de 1 a 4 só quando a intenção é CLARA.`

/** Whether a customer wants something about appointments. */
export async function matchWithAIForScheduling({
  instanceId,
  message,
}: Omit<MatchRequest, 'prompts'>): Promise<boolean> {
  if (isOnlyGreeting(message)) return false
  const reply = await findOut({ instanceId, instructions: bookingInstructions, text: message })
  return isAboutAppointments(reply ?? '', message)
}
