/*
 * Checks answerTo as a customer's partner in conversation and as the one who answers the
 * application's own questions. The instructions decide which: those that hold a text from
 * questions get a bare value back, others a sentence. The clock stands still for the whole file,
 * as the expected dates are reckoned from it.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { noAnswers, questions } from '../../main/bot/llm/questions.ts'
import { answerTo } from './conversation.ts'

// A Monday. That is why amanhã is 05/01, quinta is 07/01 and na segunda is 11/01, a week on and
// not the same day.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2027-01-04T10:00:00-03:00') }))
afterAll(() => void vi.useRealTimers())

/**
 * The first sentence is about the attendant and is skipped when facts are looked up, which leaves
 * the two prices.
 */
const bakery = 'Você é a atendente da Padaria Sol. O bolo custa R$ 30. O pão custa R$ 2.'
const framed = (message: string) => `Mensagem recebida em 31/12/2026, 09:00:00: ${message}`

// Each row wraps the customer's words differently, and the wrapping must not reach the answer. The
// price questions also show that a fact from the instructions goes before the general question
// about prices.
test.each([
  [framed('oi'), 'Olá! Como posso ajudar?'],
  [framed('quanto custa o pão?'), 'O pão custa R$ 2.'],
  ['A mensagem chegou em 31/12/2026, 09:00:00 - "quanto custa o bolo?"\n\nSeja objetivo.', 'O bolo custa R$ 30.'],
  ['O cliente enviou esta mensagem de voz: "Oi!". Responda no idioma: pt', 'Olá! Como posso ajudar?'],
])('a customer who comes as %j reads: %s', (prompt, answer) => {
  expect(answerTo(prompt, bakery)).toBe(answer)
})

const files = `${questions.choice}\n0: cardápio\n1: tabela de preços`

// Covers messages that fit none of the choices as well, which give -1,0 for files and 0 for
// bookings. The last row expects the text back unchanged.
test.each([
  [files, 'me manda o cardapio', '0,1'],
  [files, 'qual o preço?', '1,1'],
  [files, 'bom dia', '-1,0'],
  [`${questions.booking}\n1: marcar um horário\n3: cancelar`, 'quero cancelar', '3'],
  [`${questions.booking}\n1: marcar um horário\n3: cancelar`, 'vocês entregam?', '0'],
  [`${bakery}\n\n${questions.rewording} Seja breve.`, 'Ainda quer o bolo?', 'Ainda quer o bolo?'],
])('%j is asked about "%s": %s', (instructions, text, answer) => {
  expect(answerTo(text, instructions)).toBe(answer)
})

// The same words can have different answers by the form asked for: tanto faz is unclear for a
// plain option number, but 1 where the form allows for it.
test.each([
  ['a data, no formato DD/MM/AAAA', 'Amanhã', '05/01/2027'],
  ['a data, no formato DD/MM/AAAA', 'na segunda', '11/01/2027'],
  ['a data, no formato DD/MM/AAAA', 'dia 7/1', '07/01/2027'],
  ['a data, no formato DD/MM/AAAA', 'quando der', noAnswers.unclear],
  ['a data, no formato DD/MM/AAAA', 'Vocês aceitam cartão?', noAnswers.elsewhere],
  ['o horário, no formato HH:mm', 'às 9h30', '09:30'],
  ['o horário, no formato HH:mm', '14', '14:00'],
  ['a data (DD/MM/AAAA) e o horário (HH:mm)', 'quinta às 10', '07/01/2027 10:00'],
  ['o número da opção', '2', '2'],
  ['o número da opção', 'com o Caio', '2'],
  ['o número da opção', 'tanto faz', noAnswers.unclear],
  ['o número da opção, ou 1, se tanto faz com quem', 'tanto faz', '1'],
  ['só o e-mail', 'ana@example.com', 'ana@example.com'],
  ['SIM, se a mensagem diz algo para anotar', 'Sou canhota', 'SIM'],
  ['SIM, se ele confirma, ou NÃO', 'Sim, pode cancelar!', 'SIM'],
  ['SIM, se ele confirma, ou NÃO', 'acho que sim', noAnswers.unclear],
  ['SIM, se ele confirma, ou NÃO', 'não, deixa', 'NÃO'],
])('who is asked for %s and says "%s" has said %s', (form, words, answer) => {
  // The options stand between triple quotes, which is how com o Caio can become 2.
  const instructions = `${questions.answer}\n"""\n1 - Bia\n2 - Caio\n"""\n- ${form};`
  expect(answerTo(words, instructions)).toBe(answer)
})
