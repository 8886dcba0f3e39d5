import { expect, test } from 'vitest'
import { promisesMore, promisesPerson } from './promises.ts'

test.each([
  ['Vou olhar a câmera e te falo', true],
  ['Te respondo à tarde, tá?', true],
  ['Só um minutinho, por favor', true],
  ['Já volto!', true],
  ['Tô levando a chave reserva, 15 min', true],
  ['Yara, que vergonha! Vai outra agora', true],
  ['O motoboy tá chegando', true],
  ['Saiu pra entrega!', true],
  ['Anotei, sai em 40 min', true],
  ['Tá lindo!', false],
  ['Estou esperando o seu RG', false],
  ['Deixa comigo, vou te mandar o termo amanhã', true],
  ['Let me check and I’ll get back to you', true],
  ['I’ll ask Tom', true],
  ['We’ll call you tomorrow', true],
  ['Déjame ver y te aviso', true],
  ['We’ll see you at five', false],
  ['Achei! Tá guardada', false],
  ['Faço por 35', false],
  ['Você me avisa quando chegar?', false],
  ['Vi o seu exame, está tudo bem', false],
])('%j promises more: %j', (text, isPromise) => {
  expect(promisesMore(text)).toBe(isPromise)
})

test.each([
  ['Vou verificar com a equipe e te aviso!', true],
  ['Claro! Nossa equipe entrará em contato em breve.', true],
  ['Vou confirmar o prazo com o Rocha.', true],
  ['Não sei se aceita permuta. Vou verificar e te retorno!', true],
  ['Vou pedir para o mecânico responder.', true],
  ['Obrigada! Vou passar o contato dele para o Rogério.', true],
  ['Vou avisar o Rogério agora.', true],
  ['Vou perguntar à Flor.', true],
  ['A Flor já vai te responder!', true],
  ['Por pix; a Flor vai te passar a chave.', true],
  ['Já avisei a equipe.', true],
  ['Ainda não, mas já avisei a Flor de novo.', true],
  ['Já avisei a senhora que fechamos às 19h.', false],
  ['I’m not sure, let me check that with the team.', true],
  ['I’ll pass that on to the team.', true],
  ['Someone from our team will get back to you.', true],
  ['Voy a consultarlo con el equipo.', true],
  ['Alguien del equipo te contactará.', true],
  ['Nossa equipe é ótima! Te esperamos amanhã.', false],
  ['Vou te passar os valores: o corte custa R$ 60.', false],
  ['Vou pedir para você enviar uma foto.', false],
  ['Vou pedir o seu nome e perguntar a sua idade.', false],
  ['Vou passar os valores para você.', false],
  ['Vou confirmar com você: são dois kits?', false],
  ['Our team will be happy to see you at 5!', false],
  ['I’ll have a look. It costs €65.', false],
  ['Nuestro equipo te espera mañana.', false],
])('%j promises what a person is to do: %j', (text, isPromise) => {
  expect(promisesPerson(text)).toBe(isPromise)
})
