// Runs in a process of its own: gets a file's bytes, has a module read them, and answers with what that gives.
import { buffer } from 'node:stream/consumers'
import { pathToFileURL } from 'node:url'
import { Worker } from 'node:worker_threads'
import type { FileReader, ProcessNews } from './in-process.ts'

const MOST_MEMORY = 2 ** 30

const [, , longestMs, module] = process.argv

/**
 * Watches from a thread, since the reading may leave this one no moment; no option of Node.js limits unpacked bytes.
 * The time is limited here as well, because the application may have ended meanwhile.
 */
const guard = `setTimeout(() => process.kill(process.pid, 'SIGKILL'), ${longestMs})
setInterval(() => {
  if (process.memoryUsage.rss() > ${MOST_MEMORY}) process.kill(process.pid, 'SIGKILL')
}, 50)`
new Worker(guard, { eval: true, execArgv: [] }).unref()

const say = (news: ProcessNews<unknown>) => new Promise(resolve => process.send!(news, resolve))

try {
  const reader: { default: FileReader<unknown> } = await import(pathToFileURL(module!).href)
  const result = await reader.default(await buffer(process.stdin), share => void say({ share }))
  await say({ result })
} catch (error) {
  await say({ failure: (error as Error).message })
}
process.exit()
