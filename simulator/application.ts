import type { Surroundings } from '../main/main.ts'
import { openWindow, type WindowClient } from './window.ts'

/** The application that runs in this process, with its window. */
interface Application {
  windowAddress: string
  window: WindowClient
  ends(): Promise<void>
}

export async function startApplication(
  surroundings: Surroundings,
  environment: Record<string, string>,
): Promise<Application> {
  await using started = new AsyncDisposableStack()
  started.defer(exchange(process.env, environment))
  started.defer(exchange(console, {}))
  const { start } = await import('../main/main.ts')
  const { closeShell, windowAddress } = await import('../main/shell/index.ts')
  // Would load with the first connection, which no clock could wait for.
  await import('../main/whatsapp/sessions/connection.ts')
  await import('../main/bot/router/index.ts')
  await import('../main/bot/background.ts')
  await import('../main/bot/feeds/delivery.ts')
  started.defer(closeShell)
  await start(surroundings)
  const address = windowAddress()
  const window = started.adopt(await openWindow(address), ({ close }) => close())
  const running = started.move()
  return { windowAddress: address, window, ends: () => running.disposeAsync() }
}

/** Changes some members of a record; the function that comes back restores all of them. */
function exchange<T extends object>(record: T, changes: Partial<T>): () => void {
  const before = { ...record }
  Object.assign(record, changes)
  return () => {
    for (const name of Object.keys(record) as (keyof T)[]) if (!(name in before)) delete record[name]
    Object.assign(record, before)
  }
}
