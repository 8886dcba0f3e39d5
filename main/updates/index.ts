import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { applicationFolder } from '../config.ts'
import { after, inBackground } from '../timing.ts'
import type { Build } from './build.ts'

/** The start is over by then, and the window shows. */
const CHECK_DELAY_MS = 3000

/** The file that only packages have: a clone never updates itself. */
const buildFile = join(applicationFolder, 'build.json')

/** Has the application bring itself up to date in the background. */
export function checkForUpdates(): void {
  // Without a starter nobody would run the new version.
  if (!process.env.PEXARO_STARTER || !existsSync(buildFile)) return
  const { system, feed, publicKey }: Build = JSON.parse(readFileSync(buildFile, 'utf8'))
  if (!feed || !publicKey) {
    console.log('ℹ️ Este pacote não se atualiza: ele foi feito sem o endereço ou a chave das atualizações.')
    return
  }
  after(CHECK_DELAY_MS, () =>
    inBackground('Atualização', async () => {
      const { stayUpToDate } = await import('./update.ts')
      await stayUpToDate({ system, feed, publicKey })
    }),
  )
}
