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

/** What a shop has asked, and in which form it wants to hear the answer. */
const asked = {
  day: ['em que dia ele quer vir', 'a data no formato DD/MM/AAAA, o horário no formato HH:mm ou os dois'],
  hour: ['a que horas ele quer vir', 'a data no formato DD/MM/AAAA, o horário no formato HH:mm ou os dois'],
  option: ['que opção ele quer', 'o número dela, e depois dele a data (DD/MM/AAAA) e o horário (HH:mm)'],
  detail: ['este dado: "Nome"', 'esse dado, com as letras dele'],
  note: ['o que anotar', 'RESPOSTA'],
} as const

const reads = (words: string, [tells, form]: readonly [string, string]) =>
  `A loja escreveu a um cliente pelo WhatsApp:
"""
Digite o número:
1] Agendar um horário
2] Consultar os meus agendamentos
"""
O cliente respondeu:
"""
${words}
"""
A loja quer saber ${tells}. Hoje é segunda-feira, 4 de janeiro de 2027. Se a resposta diz isso, responda apenas com ${form}.

Se não diz, responda apenas com a palavra que couber, em maiúsculas e sem traduzir:
MUDAR: ele quer outro dia ou outro horário
VAGAS: ele pergunta que dias ou que horários há`

test.each([
  ['day', 'Na quinta que vem.', '07/01/2027'],
  ['day', 'Segunda', '11/01/2027'],
  ['day', 'Dia vinte e três de março.', '23/03/2027'],
  ['day', 'Dia dois', '02/02/2027'],
  ['day', 'Amanhã às 3 da tarde', '05/01/2027 15:00'],
  ['day', 'Quais horários vocês têm?', 'VAGAS'],
  ['day', 'Vocês aceitam cartão?', 'PERGUNTA'],
  ['day', 'não sei', 'CONFUSO'],
  ['hour', 'às 9h30', '09:30'],
  ['hour', 'Às três e meia da tarde.', '15:30'],
  ['hour', 'quatro', '16:00'],
  ['hour', 'tanto faz', 'CONFUSO'],
  ['hour', 'pode ser dia 7, às 10h', '07/01/2027 10:00'],
  ['option', 'quero marcar um corte amanhã', '1 05/01/2027'],
  ['option', 'queria ver os meus horários', '2'],
  ['option', 'Quero falar com a gerente', 'OUTRO'],
  ['detail', 'Oi, meu nome é Ana Souza.', 'Ana Souza'],
  ['detail', 'pode mandar para ana@example.com', 'ana@example.com'],
  ['detail', 'obrigada!', 'OUTRO'],
  ['note', 'Não gosto de franja', 'RESPOSTA'],
  ['note', 'só isso mesmo', 'NÃO'],
  ['note', 'não, obrigada', 'NÃO'],
  ['note', 'No, gracias, hijo', 'NÃO'],
  ['note', 'quanto custa o corte', 'PERGUNTA'],
  ['note', 'Na verdade prefiro sexta às 10h', 'MUDAR 08/01/2027 10:00'],
  ['note', 'quero sair do agendamento', 'DESISTE'],
] as const)('who is asked for the %s and says "%s" has said %s', (question, words, answer) => {
  expect(converse(reads(words, asked[question]))).toBe(answer)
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
