import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { expect, test } from 'vitest'

test('the window does not wait for the part of Node.js that reaches other computers, which loads slowly', () => {
  const program = `
    await import(${JSON.stringify(join(import.meta.dirname, 'main.ts'))})
    console.log(process.moduleLoadList.filter(name => name.includes('undici')).join())`
  const { stdout, status } = spawnSync(process.execPath, ['--input-type=module', '--eval', program], {
    encoding: 'utf8',
  })
  expect([status, stdout.trim()]).toEqual([0, ''])
})
