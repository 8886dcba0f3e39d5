import { expect, test } from 'vitest'
import { createWorld } from '../../../simulator/testing.ts'

test('a notice reaches the whole staff once, however a number is typed and also where the owner has just written', async () => {
  const NUMEROS_NOTIFICACAO = ['+55 11 97777-6666', '5511977775555', '5511977776666']
  const world = await createWorld({ settings: { NUMEROS_NOTIFICACAO } })
  const [bia, caio] = [world.phone('5511977776666'), world.phone('5511977775555')]
  await world.owner.to(bia).writes('Bom dia, Bia!')
  const { tellStaff } = await import('./index.ts')
  const notices = tellStaff('default', 'Ana cancelou.')
  await world.passes('10s')
  expect(await Promise.all(notices)).toEqual([true, true])
  expect([bia.received, caio.received]).toEqual([['Bom dia, Bia!', 'Ana cancelou.'], ['Ana cancelou.']])
})
