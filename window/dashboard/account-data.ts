import { useEffect, useState } from 'react'
import type { MessageArguments, MessageChannel, NoticeChannel, Notices } from '../../shared/channels.ts'
import { on, send } from '../shell.ts'
import { useDashboard } from './store.ts'

const REFRESH_MS = 30_000

/** The messages that name an account and nothing else, and the notices that say whose data they bring. */
type Request = { [C in MessageChannel]: MessageArguments<C> extends [string] ? C : never }[MessageChannel]
type Reply = { [R in NoticeChannel]: Notices[R] extends [unknown, instanceId: string] ? R : never }[NoticeChannel]

/**
 * What the main process last said of the selected account, and nothing until it has; asked for again and again while
 * the component shows.
 */
export function useAccountData<R extends Reply>(request: Request, reply: R): Notices[R][0] | undefined {
  const selected = useDashboard(state => state.selectedInstance)
  const [answer, setAnswer] = useState<Notices[R]>()
  useEffect(() => {
    const stop = on(reply, (...notice) => notice[1] === selected && setAnswer(notice))
    const refresh = () => send(request, selected)
    refresh()
    const timer = setInterval(refresh, REFRESH_MS)
    return () => {
      stop()
      clearInterval(timer)
    }
  }, [request, reply, selected])
  return answer?.[1] === selected ? answer[0] : undefined
}
