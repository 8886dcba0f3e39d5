import { after, inBackground } from '../timing.ts'

const LONGEST_QUIT_MS = 5000

const releases = new AsyncDisposableStack()
let closing: Promise<void> | undefined

/** Has something done before the process ends. What was begun last ends first. */
export function onQuit(listener: () => unknown): void {
  releases.defer(async () => void (await listener()))
}

/** Ends everything that quitting ends, but not the process. */
export function closeShell(): Promise<void> {
  closing ??= releases.disposeAsync()
  return closing
}

export function quit(): void {
  // A second Ctrl+C does not cut the work short.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => {})
  after(LONGEST_QUIT_MS, () => process.exit())
  inBackground('Encerramento', () => closeShell().finally(() => process.exit()))
}
