import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

export const application = ['main/main.ts']

/** The least that can show a window: a page without anything to load. */
export const emptyPage = [
  '--eval',
  `require('node:http').createServer((_, response) => {
     response.setHeader('Content-Type', 'text/html').end('<h1>Here</h1>')
   }).listen(0, '127.0.0.1', function () { console.log('http://127.0.0.1:' + this.address().port + '/') })`,
]

export interface Program {
  address: string
  home: string
  /** The bytes that it occupies. */
  memory(): Promise<number>
}

const memoryReport = "data:text/javascript,process.on('message', () => process.send(process.memoryUsage.rss()))"

/** Has a program run, with a home folder of its own, until the work with it is done. */
export async function running<T>(program: string[], work: (program: Program) => Promise<T>): Promise<T> {
  const home = mkdtempSync(join(tmpdir(), 'pexaro-bench-'))
  const child = spawn(process.execPath, ['--import', memoryReport, ...program], {
    env: { ...process.env, HOME: home, USERPROFILE: home, PEXARO_BROWSER: 'none' },
    stdio: ['ignore', 'pipe', 'ignore', 'ipc'],
  })
  const address = new Promise<string>(resolve => {
    let printed = ''
    child.stdout!.setEncoding('utf8').on('data', text => {
      printed += text
      const found = /(http:\S+)\s/.exec(printed)
      if (found) resolve(found[1]!)
    })
  })
  async function memory(): Promise<number> {
    child.send('memory')
    const [bytes] = await once(child, 'message')
    return bytes
  }
  try {
    return await work({ address: await address, home, memory })
  } finally {
    child.kill()
    await once(child, 'exit')
    rmSync(home, { recursive: true })
  }
}
