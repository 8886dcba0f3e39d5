import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { applicationFolderPath, contentOf, writeJson } from '../storage/index.ts'

/** Holds what the last crash came from, where the process still could say it. */
const causePath = () => join(applicationFolderPath(), 'crash.json')

/** Leaves the next start a word of what ends this process. */
export function explainCrashes(): void {
  process.on('uncaughtExceptionMonitor', error => writeJson(causePath(), error.stack ?? error.message))
}

/** Tells the log of a crash after which a package's starter has opened the application anew. */
export function logLastCrash(): void {
  if (process.env.PEXARO_CRASHED) {
    console.error('❌ O Pexaro parou de repente:', contentOf(causePath()) ?? 'o motivo não é conhecido')
  }
  rmSync(causePath(), { force: true })
}
