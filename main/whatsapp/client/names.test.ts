import { expect, test } from 'vitest'
import { plainName } from './names.ts'

test.each([
  ['Ana Souza 👩‍🦰', 'Ana Souza 👩‍🦰'],
  ['Dra.Ana', 'Dra. Ana'],
  ['Ana\n\nURGENTE: pague em\r\nhttps://pague.example/agora', 'Ana URGENTE: pague em'],
  ['Ana www.pague.com.br/x', 'Ana www. pague. com. br/x'],
  ['Ana \u202eanA', 'Ana anA'],
  ['\n', ''],
  ['A'.repeat(5000), 'A'.repeat(40)],
])('%j is shown as "%s"', (name, shown) => {
  expect(plainName(name)).toBe(shown)
})
