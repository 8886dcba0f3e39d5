import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'

const literal =
  /(?<=[(,=:!&|?[{}\s])\/(?![/*])((?:\\.|\[(?:\\.|[^\]\\])*\]|[^/\\\n[])+)\/([gimsuy]*)(?!\.source)(?=[\s.,;)\]])/g

/** The patterns that stand in a file as such; those that are put together have tests of their own. */
function patternsIn(file: string) {
  const code = readFileSync(join(import.meta.dirname, file), 'utf8')
  return Array.from(code.matchAll(literal), ([, source, flags]) => ({ file, pattern: new RegExp(source!, flags) }))
}

const LENGTH = 10_000

/**
 * Texts that almost fit: from the pattern's beginning on, one of its letters or words again and again, and a wrong end.
 */
function almost({ source }: RegExp): string[] {
  const [beginning] = /^[\w: ]*/.exec(source)!
  const pieces = new Set([...`${source} a0\n`, ...(source.match(/\p{L}{2,}/gu) ?? [])])
  return ['', `${beginning}a`].flatMap(start => [...pieces].map(piece => `${start}${piece.repeat(LENGTH)}\x01`))
}

function takesLong(pattern: RegExp, text: string): boolean {
  const start = process.threadCpuUsage()
  text.replace(pattern, '')
  return process.threadCpuUsage(start).user > 40_000
}

test('no customer can write a text that holds up the application', () => {
  const files = globSync('{bot,whatsapp}/**/*.ts', { cwd: import.meta.dirname }).filter(name => !/\.test\./.test(name))
  const slow = files.flatMap(patternsIn).filter(({ pattern }) => {
    // A pause of the engine's own does not come twice.
    return almost(pattern).some(text => takesLong(pattern, text) && takesLong(pattern, text))
  })
  expect(slow, 'patterns that take longer with the square of the text').toEqual([])
})
