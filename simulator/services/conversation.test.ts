import { expect, test } from 'vitest'
import { converse } from './conversation.ts'

const bakery = 'Você é a atendente da Padaria Sol. O bolo custa R$ 30. O pão custa R$ 2.'
const framed = (message: string) => `Mensagem recebida em 31/12/2026, 09:00:00: ${message}`
const quoted = (message: string) => `A mensagem chegou em 31/12/2026, 09:00:00 - "${message}"\n\nSeja objetivo.`

const spoken = (message: string) => `O cliente enviou esta mensagem de voz: "${message}". Responda no idioma: pt`
const pictured = (message: string) =>
  `# MENSAGEM DO CLIENTE\n${framed(`[Arquivo: imagem 1]\n${message}`)}\n\nResponda no idioma: pt`

const files = (message: string) =>
  `A mensagem pede um arquivo? "${message}"\n\nSe nenhum servir, responda "-1,0".\nArquivos:\n0: cardápio\n\n2: tabela de preços`
const booking = (message: string) =>
  `Classifique: "${message}"\nResponda apenas com o número:\n1 - Agendar\n2 - Consultar\n3 - Cancelar\n4 - Reagendar\n0 - Outro`
const training =
  'Organize o conteúdo para que sirva de material de treinamento. A mensagem recebida é: "Bolo "da vovó"\nR$ 30". Responda somente com o texto pedido.'
const telling =
  'Você é o assistente de agendamento. Informe ao cliente que há vaga às 10:00.\n1 - Bia\n2 - Caio\nA mensagem do cliente é: "Oi! Tem vaga?". Sem saudações, no idioma: pt'

test.each([
  [framed('oi'), 'Olá! Como posso ajudar?'],
  [framed('quanto custa o pão?'), 'O pão custa R$ 2.'],
  [quoted('quanto custa o bolo?'), 'O bolo custa R$ 30.'],
  [spoken('Oi!'), 'Olá! Como posso ajudar?'],
  [pictured('quanto custa o bolo?'), 'O bolo custa R$ 30.'],
  [files('me manda o cardapio'), '0,1'],
  [quoted(files('qual o preço?')), '2,1'],
  [files('bom dia'), '-1,0'],
  [booking('quero marcar um horário'), '1'],
  [quoted(booking('preciso desmarcar')), '3'],
  [framed('Personalize o texto base: "Ainda quer o bolo?"\n\nIdioma: pt'), 'Ainda quer o bolo?'],
  [booking('vocês entregam?'), '0'],
  ['Personalize o texto base: "Ainda quer o bolo?" Idioma: pt', 'Ainda quer o bolo?'],
  [training, 'Bolo "da vovó"\nR$ 30'],
  [telling, 'Há vaga às 10:00.\n\n1 - Bia\n2 - Caio'],
])('%s', (prompt, answer) => {
  expect(converse(prompt, bakery)).toBe(answer)
})

const reads = (task: string) =>
  `Você é o assistente de agendamento. Hoje é segunda-feira, 4 de janeiro de 2027. O cliente respondeu ${task}. Responda apenas com o valor ou "não". A mensagem recebida é: "". O idioma da resposta é: pt.`

test.each([
  ['sobre "Nome": "Oi, meu nome é Ana Souza."', 'Ana Souza'],
  ['sobre "E-mail": "pode mandar para ana@example.com"', 'ana@example.com'],
  [': "não, obrigada", e uma recusa é NEGATIVO', 'NEGATIVO'],
  [': "Não gosto de franja", e uma recusa é NEGATIVO', 'Não gosto de franja'],
  [': "às 9h30", a que horas, em DD/MM/AAAA HH:mm', '09:30'],
  [': "Às três e meia da tarde.", a que horas, em DD/MM/AAAA HH:mm', '15:30'],
  [': "tanto faz", a que horas, em DD/MM/AAAA HH:mm', 'não'],
  [': "Na quinta que vem.", em DD/MM/AAAA HH:mm', '07/01/2027'],
  [': "Segunda", em DD/MM/AAAA HH:mm', '11/01/2027'],
  [': "Dia vinte e três de março.", em DD/MM/AAAA HH:mm', '23/03/2027'],
  [': "Dia dois", em DD/MM/AAAA HH:mm', '02/02/2027'],
  [': "Amanhã às 3 da tarde", em DD/MM/AAAA HH:mm', '05/01/2027 15:00'],
  [': "melhor dia 7, às 10h", a que horas, em DD/MM/AAAA HH:mm', '07/01/2027 10:00'],
  [': "quatro", a que horas, em DD/MM/AAAA HH:mm', '16:00'],
  [': "Vocês aceitam cartão?", em DD/MM/AAAA HH:mm ou PERGUNTA', 'PERGUNTA'],
  [': "não sei", em DD/MM/AAAA HH:mm', 'não'],
])('a value is read: %s', (task, value) => {
  expect(converse(reads(task))).toBe(value)
})

const writes = (task: string) =>
  `Você é o assistente de agendamento. ${task} Seja breve. A mensagem recebida é: "". O idioma da resposta é: pt.`

test.each([
  [
    'O cliente quer marcar um horário. Pergunte o dia, por exemplo 05/01/2027.',
    'Para que dia? Digite a data assim: 05/01/2027.',
  ],
  [
    'Estes estão livres:\n\n1. Bia\n2. Caio\n\nPeça o número de um.',
    'Estes estão livres:\n\n1. Bia\n2. Caio\n\nDigite o número da opção desejada.',
  ],
  [
    'O cliente quer incluir uma observação no agendamento. Peça apenas que ele escreva a observação.',
    'Pode escrever a sua observação.',
  ],
  ['O agendamento do cliente foi cancelado. Informe isso a ele.', 'O seu agendamento foi cancelado.'],
])('a customer is told: %s', (task, text) => {
  expect(converse(writes(task))).toBe(text)
})
