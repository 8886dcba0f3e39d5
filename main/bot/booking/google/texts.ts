/*
 * Holds the Portuguese wording of the dialogue for Google Calendar. The shared sets are spread
 * first, so an entry written below them wins over one of the same name. Some entries are finished
 * texts, others pair a prompt for a model with a plain text to use otherwise.
 */
import type { Sentence, Sentences } from '../calendar.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import { shownDay } from '../rules/dates.ts'
import { commonSentences, confirmed, noneFound, plainSentences, titled, tomorrow, written } from '../sentences.ts'
import { menuOptions } from '../texts.ts'

const menu = `
Olá! Sou o assistente de agendamentos. 😊 Digite o número da opção desejada:

${menuOptions}

Se quiser sair, é só escrever *sair*.`

/**
 * The example day is worked out at each question, because one fixed at loading would soon lie in
 * the past.
 */
export const askDate = (clientMessage: string): Sentence =>
  written(
    `O cliente quer marcar um horário. Pergunte apenas para que dia, no formato DD/MM/AAAA, e dê ${tomorrow()} como exemplo.`,
    `Para que dia? Por exemplo: ${tomorrow()}.`,
    clientMessage,
  )

/** What a customer hears whose appointments are in Google Calendar. */
export const sentences: Sentences = {
  ...commonSentences,
  ...plainSentences,
  menu: () => menu,

  askNote: () => 'Quer incluir alguma observação no agendamento? Se sim, é só escrever. Se não, responda *não*.',
  // Day and hour both come from start. The plain text gets the link but not the note, so only the
  // prompt repeats what the customer wrote.
  booked: (start, note, meetLink) => ({
    prompt: [
      'Informe ao cliente que o agendamento dele está confirmado, com estes dados:',
      `- Data: ${shownDay(dayOf(start))}`,
      `- Horário: ${hourOf(start)}`,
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
    otherwise: confirmed(start, meetLink),
  }),
  // The purpose plays no part here: the answer depends on the chat alone.
  noAppointments: (_purpose, chatId) => noneFound(chatId),

  confirmCancelling: appointment =>
    `Tem certeza de que quer cancelar este agendamento?\n${titled(appointment)}\n\nResponda *SIM* para cancelar ou *NÃO* para manter.`,

  askNewDate: appointment =>
    `Você escolheu este agendamento:\n\n${titled(appointment)}\n\nPara que dia quer mudar? Digite a nova data (DD/MM/AAAA).`,
  // Joins the old title with the new start, so the customer reads the appointment as it will be
  // after the move.
  confirmMove: ({ title }, { dataInicio }) =>
    `Tem certeza de que quer mudar o agendamento para a nova data e o novo horário?\n${titled({ title, start: dataInicio })}\n\nResponda *SIM* para mudar ou *NÃO* para deixar como está.`,
}
