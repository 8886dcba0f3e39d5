/*
 * Takes over the shared prompts and replaces the one for a confirmed booking, which tells a model
 * in Portuguese what to write from a day and an hour already put into words.
 */
import { type Prompts, prompts } from '../prompts.ts'

/** What a model writes to a customer whose appointments are in Google Calendar. */
export const googlePrompts: Prompts = {
  ...prompts,
  // A missing or empty note or link adds no line.
  booked: ({ day, hour, note, meetLink }) =>
    [
      'Informe ao cliente que o agendamento dele está confirmado, com estes dados:',
      `- Data: ${day}`,
      `- Horário: ${hour}`,
      ...(note ? [`- Observações: "${note}"`] : []),
      ...(meetLink ? ['', `Link da reunião: ${meetLink}`] : []),
      '',
      '1. Escreva uma mensagem curta e cordial de WhatsApp.',
      '2. Comece pela confirmação, sem cumprimentar.',
      '3. Repita a data e o horário exatamente como estão acima.',
      '4. Inclua as observações e o link só se estiverem acima, o link sem nenhuma alteração.',
      '5. Não acrescente dados, condições nem promessas.',
      '6. Não faça perguntas.',
    ].join('\n'),
}
