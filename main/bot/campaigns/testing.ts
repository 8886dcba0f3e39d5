import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect } from 'vitest'
import type { CampaignRecord } from '../../../shared/campaigns.ts'
import type { World, WorldOptions } from '../../../simulator/index.ts'
import { createWorld } from '../../../simulator/testing.ts'

const offer: CampaignRecord = {
  id: 1,
  tipo: 'texto-fixo',
  mensagem: 'Bolo por R$ 10!',
  numeros: [],
  dataHoraInicio: '2027-01-01T08:00',
  midia: null,
  intervaloMensagens: 30,
  pausaAposMensagens: 10,
  modoConservador: false,
  instanceId: 'default',
  numerosDisparado: [],
  status: 'em aguardo',
}

/** The owner stores a campaign in the window. */
export async function addsCampaign({ window }: Pick<World, 'window'>, changes: Partial<CampaignRecord>): Promise<void> {
  window.send('ADD_CAMPANHA', { instanceId: 'default', campanha: { ...offer, ...changes } })
  expect(await window.hears('ADD_CAMPANHA_reply')).toEqual([{ success: true }])
}

/** A shop whose campaigns go out, and customers to send them to. */
export async function shopWith(count: number, { settings, ...options }: WorldOptions = {}) {
  const world = await createWorld({
    settings: { OPENAI_KEY: 'key', DISPARO_INTELIGENTE_ATIVO: true, AUTO_CONNECT_WHATSAPP: true, ...settings },
    ...options,
  })
  const customers = Array.from({ length: count }, (_, place) => world.phone(String(5511988880000 + place)))
  const numeros = customers.map(({ number }) => number)
  const campaign = { ...offer, numeros }
  const add = (changes?: Partial<CampaignRecord>) => addsCampaign(world, { ...campaign, ...changes })
  return Object.assign(world, { customers, campaign, add, stored: () => storedIn(world) })
}

export type Shop = Awaited<ReturnType<typeof shopWith>>

async function storedIn({ home }: World): Promise<CampaignRecord[]> {
  return JSON.parse(await readFile(join(home, 'pexa-gpt-auth', 'campanhas.json'), 'utf8'))
}

/** A moment as campaigns name it: by the computer's clock, to the minute. */
export const localTime = (date: Date): string =>
  new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 16)
