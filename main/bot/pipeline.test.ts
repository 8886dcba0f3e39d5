import { expect, test } from 'vitest'
import type { InstanceSettings } from '../../shared/settings.ts'
import { createWorld } from '../../simulator/testing.ts'

/** Each feature has a model look for a wish in the customer's words. */
const features: Partial<InstanceSettings>[] = [
  { ASAAS: true, ASAAS_KEY: 'key', INTENCAO_ASAAS_COM_IA: true },
  {
    RESUMO_HABILITADO: true,
    IA_PARA_INTENCAO: true,
    INTENCAO_1_ATIVO: true,
    INTENCAO_1_MENSAGEM: 'Falar com a gerente',
  },
  { AGENDAMENTO_FLAG: true, AGENDAMENTO_COM_IA: true },
  {
    LISTA_ARQUIVOS: 'habilitada',
    LISTA_DE_ARQUIVOS_COMPLETA: [{ nome: 'lista 1', arquivos: ['a.pdf'], prompts: ['cardápio'], mensagens: [''] }],
  },
]

test('with four features that look for wishes, an answer comes as soon as with one, and half a minute later where none is found', async () => {
  const slow = [
    { kind: 'choice', delay: 5000 },
    { kind: 'booking', delay: 5000 },
  ] as const
  const { saveSettings, phone, passes, models } = await createWorld({
    settings: { OPENAI_KEY: 'key', TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: '0' },
    answers: ['Abrimos, sim.', ...slow],
  })
  const ana = phone('5511988887777', 'Ana')
  for (const feature of features) {
    await saveSettings(feature)
    await ana.writes('Vocês abrem aos domingos?')
    await passes('17s')
  }
  expect(ana.received).toEqual(features.map(() => 'Abrimos, sim.'))
  expect(models.requests).toHaveLength(2 + 3 + 4 + 5)

  models.script(['Abrimos, sim.', { kind: 'choice', delay: 3_600_000 }, { kind: 'booking', delay: 3_600_000 }])
  await ana.writes('Vocês abrem aos feriados?')
  await passes('42s')
  expect(ana.received).toHaveLength(5)
})
