import { useEffect, useState } from 'react'
import { type Feed, feedSwitches, feeds } from '../../shared/feeds.ts'
import { call, isConnectionLost, onConnectionChange, send } from '../shell.ts'
import { type DashboardState, useDashboard } from './store.ts'

/** Tells the main process which feeds are on for the account on display, as they stand here, saved or not. */
export function followFeeds(): void {
  let told = ''
  const tell = (state: DashboardState) => {
    const { selectedInstance, drafts } = state
    const settings = drafts.get(selectedInstance)?.settings
    if (!settings) return
    const isOn = feeds.filter(feed => settings[feedSwitches[feed]] === true)
    const news = [selectedInstance, ...isOn].join()
    if (news !== told) send('watch-feeds', selectedInstance, isOn)
    told = news
  }
  useDashboard.subscribe(tell)
  onConnectionChange(() => {
    if (isConnectionLost()) return
    told = ''
    tell(useDashboard.getState())
  })
}

interface FeedToken {
  /** Null where there is none, undefined until that is known. */
  token: string | null | undefined
  /** Null when there is one already, which shows from then on. */
  create: () => Promise<string | null>
}

/** With what another system reaches the customers of the account on display. */
export function useFeedToken(feed: Feed): FeedToken {
  const instanceId = useDashboard(state => state.selectedInstance)
  const [known, setKnown] = useState<{ instanceId: string; token: string | null }>()
  useEffect(() => {
    let isShown = true
    void findToken(feed, instanceId).then(token => isShown && setKnown({ instanceId, token }))
    return () => {
      isShown = false
    }
  }, [feed, instanceId])
  async function create() {
    const created = await call('create-feed-token', feed, instanceId)
    const token = created ?? (await findToken(feed, instanceId))
    if (useDashboard.getState().selectedInstance === instanceId) setKnown({ instanceId, token })
    return created
  }
  return { token: known?.instanceId === instanceId ? known.token : undefined, create }
}

const findToken = (feed: Feed, instanceId: string): Promise<string | null> =>
  call('get-feed-token', feed, instanceId).catch(error => {
    console.error('Erro ao verificar token:', error)
    return null
  })
