import * as v from 'valibot'
import { keptFile } from '../storage/index.ts'

/** What the last crash came from, where the process still could say it. */
const cause = keptFile('crash.json', v.string())

/** Leaves the next start a word of what ends this process. */
export function explainCrashes(): void {
  process.on('uncaughtExceptionMonitor', error => cause.write(error.stack ?? error.message))
}

/** Tells the log of a crash after which a package's starter has opened the application anew. */
export function logLastCrash(): void {
  if (process.env.PEXARO_CRASHED) {
    console.error('❌ O Pexaro parou de repente:', cause.read() ?? 'o motivo não é conhecido')
  }
  cause.remove()
}
