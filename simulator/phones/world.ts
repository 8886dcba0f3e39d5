import { notifications } from '@mantine/notifications'
import { useEffect } from 'react'
import { create } from 'zustand'

const PAUSE_MS = 700

interface World {
  reachable: boolean
  /** The newest answer to each request that somebody on the page looks at. */
  answers: Record<string, unknown>
}

const useWorld = create<World>(() => ({ reachable: true, answers: {} }))
const bodies = new Map<string, string>()
const watchers = new Map<string, number>()

export const useReachable = () => useWorld(world => world.reachable)

/** The answer to a GET request, kept up to date. */
export function useAnswer<T>(path: string): T | undefined {
  useEffect(() => {
    watchers.set(path, (watchers.get(path) ?? 0) + 1)
    void refresh()
    return () => void watchers.set(path, watchers.get(path)! - 1)
  }, [path])
  return useWorld(world => world.answers[path]) as T | undefined
}

async function refresh(): Promise<void> {
  const paths = [...watchers].filter(([, count]) => count > 0).map(([path]) => path)
  try {
    await Promise.all(paths.map(ask))
    useWorld.setState({ reachable: true })
  } catch {
    useWorld.setState({ reachable: false })
  }
}

async function ask(path: string): Promise<void> {
  const response = await fetch(path)
  const body = await response.text()
  if (!response.ok || body === bodies.get(path)) return
  bodies.set(path, body)
  useWorld.setState(({ answers }) => ({ answers: { ...answers, [path]: JSON.parse(body) } }))
}

export async function keepUpToDate(): Promise<never> {
  for (;;) {
    await refresh()
    await new Promise(resolve => setTimeout(resolve, PAUSE_MS))
  }
}

/** Does something in the simulated world and tells whether it happened; what stood against it is shown. */
export async function act(path: string, body: object): Promise<boolean> {
  try {
    const response = await fetch(path, { method: 'POST', body: JSON.stringify(body) })
    if (!response.ok) throw new Error((await response.json()).error)
    await refresh()
    return true
  } catch (error) {
    notifications.show({ color: 'red', title: 'Não deu certo', message: (error as Error).message })
    return false
  }
}
