import { expect, test } from 'vitest'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { openWindow } from '../../testing.ts'

/** What a click on each switch of a new account leaves in its settings. */
const switches: [string, Partial<InstanceSettings>][] = [
  [
    'Responder apenas áudio com áudio',
    { RESPONDER_APENAS_AUDIO_COM_AUDIO: 'habilitada', RESPONDER_AUDIO_POR_VOZ: 'habilitada' },
  ],
  ['Lista VIP', { LISTA_RESPONDER: 'habilitada' }],
  ['Lista de Exclusão', { LISTA_EXCLUSAO: 'habilitada' }],
  ['Resposta fixa PDF', { RESPOSTA_FIXA_PDF: 'habilitada' }],
  ['Agendamento', { AGENDAMENTO_FLAG: true }],
  ['Lista de Arquivos', { LISTA_ARQUIVOS: 'habilitada' }],
  ['Modo Campanha', { MODO_CAMPANHA: true }],
  ['Quebrar Respostas da IA', { QUEBRAR_MENSAGENS: false }],
  ['Fluxo', { FLUXO_ATIVO: true }],
  ['Follow Up', { FOLLOW_UP: 'habilitada' }],
  ['Avaliações CSAT', { ANALYTICS_HABILITADO: true }],
  ['Habilitar Notificação Inteligente', { RESUMO_HABILITADO: true }],
  ['Disparo Inteligente', { DISPARO_INTELIGENTE_ATIVO: true }],
  ['Auto conectar WhatsApp ao reiniciar', { AUTO_CONNECT_WHATSAPP: true }],
]

const texts: [string, Partial<InstanceSettings>][] = [
  ['Mensagem de resposta fixa:', { MENSAGEM_RESPOSTA_FIXA_PDF: 'Já vamos ler o seu PDF.' }],
  [
    'Mensagem de Resposta para Tipos Desconhecidos',
    { MENSAGEM_PARA_ENVIAR_QUANDO_RECEBER_TIPO_DESCONHECIDO: 'Pode escrever?' },
  ],
  ['Mensagem que irá desativar a IA na conversa.', { GATILHO_DESATIVAR_IA: 'Deixa comigo' }],
  ['Mensagem após desativar IA:', { MENSAGEM_APOS_DESATIVAR_IA: 'Ana assumiu.' }],
  ['Mensagem que irá ativar a IA na conversa.', { GATILHO_ATIVAR_IA: 'Pode seguir' }],
  ['Mensagem após ativar IA:', { MENSAGEM_APOS_ATIVAR_IA: 'Voltei!' }],
]

test('what the owner sets on the home screen is what the account goes by', async () => {
  const { page } = await openWindow({ paired: false })
  const { settings } = await import('../../../main/state.ts')
  for (const [name] of switches) await page.getByRole('switch', { name, exact: true }).press('Space')
  for (const [label, text] of texts)
    await page.getByLabel(label, { exact: true }).fill(Object.values(text)[0] as string)
  await page.getByRole('group', { name: 'Tempo de inativação' }).getByLabel('Horas').fill('12')
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()
  const expected = Object.assign({ HORAS_PARA_REATIVAR_IA: 36 }, ...[...switches, ...texts].map(([, change]) => change))
  expect(settings.get('default')).toMatchObject(expected)

  for (const name of ['API de Voz', 'Responder apenas áudio com áudio'])
    await page.getByRole('switch', { name, exact: true }).press('Space')
  expect(await page.getByRole('switch', { name: 'API de Voz' }).isChecked()).toBe(false)
})

test('an engine’s settings change only when they are saved, and are not lost by a stray key', async () => {
  const { page } = await openWindow({ paired: false, settings: { OPENAI_KEY: 'key' } })
  const dialog = page.getByRole('dialog', { name: 'Configurações do GPT' })
  const instructions = dialog.getByLabel('Instruções do Assistente')
  const open = () => page.getByRole('button', { name: 'Configurações de IA' }).click()
  const choose = async (model: string) => {
    await dialog.getByRole('combobox', { name: 'Modelo de IA' }).click()
    await page.getByRole('option', { name: model, exact: true }).click()
  }

  await open()
  await instructions.fill('Seja breve.')
  await page.keyboard.press('Escape')
  await page.getByText('O que você mudou aqui ainda não foi salvo.').waitFor()
  await page.keyboard.press('Escape')
  expect(await instructions.inputValue()).toBe('Seja breve.')
  await dialog.getByRole('button', { name: 'Cancelar' }).click()
  await open()
  expect(await instructions.inputValue()).toBe('')

  await dialog.getByText('Temperatura (0.7)').waitFor()
  await choose('GPT 6.3 Astra (Mais Avançado)')
  await dialog.getByText(/^Temperatura/).waitFor({ state: 'hidden' })
  await choose('GPT 6 Luna (Mais Econômico)')
  await dialog.getByText('Temperatura (1)').waitFor()
  await dialog.getByRole('button', { name: 'Salvar' }).click()
  await page.getByText('Alterações não salvas. Lembre-se de salvar!').waitFor()
})

test('home says what keeps a feature from its work, and leads there', async () => {
  const settings: Partial<InstanceSettings> = {
    AGENDAMENTO_FLAG: true,
    FOLLOW_UP: 'habilitada',
    LISTA_RESPONDER: 'habilitada',
    RESUMO_HABILITADO: true,
  }
  const { page } = await openWindow({ paired: false, settings })
  await page.getByText('Falta a chave da IA que escreve as mensagens.').waitFor()
  await page.getByText('Nenhuma intenção está ativada ainda.').waitFor()
  await page.getByText('Esta lista está vazia').waitFor()
  const appointments = page.getByText('Nenhuma agenda recebe os agendamentos ainda.')
  await appointments.getByRole('button', { name: 'Configurar' }).click()
  await page.getByRole('heading', { name: 'Agendamento', level: 1 }).waitFor()
})

test.each<[Partial<InstanceSettings>, voices: string, day: string, shown: string, offered: string[]]>([
  [{ VOZ_DO_ASSISTENTE: 'nova' }, 'Voz', '2027-01-05', 'Nova', ['Marin', 'Nova']],
  [{ VOZ_DO_ASSISTENTE: 'nova' }, 'Voz', '2027-01-07', 'Marin', ['Marin']],
  [{ AI_SELECTED: 'GEMINI', GEMINI_VOICE: 'Astra' }, 'Voz Gemini (TTS)', '2027-01-07', 'Kore (', ['Kore (']],
])('only voices that exist are offered, and the stored one shows as who speaks: %o', async (...example) => {
  const [settings, voices, day, shown, offered] = example
  const { page } = await openWindow({ paired: false, settings })
  await page.clock.setFixedTime(day)
  await page.reload()
  const choice = page.getByRole('combobox', { name: voices, exact: true })
  expect(await choice.inputValue()).toMatch(shown)
  await choice.click()
  const names = await page.getByRole('option').allTextContents()
  for (const name of ['Marin', 'Nova', 'Kore (', 'Astra']) {
    expect([name, names.some(text => text.startsWith(name))]).toEqual([name, offered.includes(name)])
  }
})
