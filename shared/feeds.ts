import * as v from 'valibot'

/**
 * What reaches customers through the maker's service: reminders of appointments, notices of store orders, answers of
 * flows.
 */
export const feeds = ['reminders', 'orders', 'messages'] as const
export type Feed = (typeof feeds)[number]

/** The setting that switches each of them on. */
export const feedSwitches = { reminders: 'TAVREL_ATIVO', orders: 'MORVANE_ATIVO', messages: 'FLUXO_ATIVO' } as const

const feed = v.picklist(feeds)
const ofAccount = v.tuple([feed, v.string()])

export const feedMessages = {
  /**
   * A page tells which account it shows and what is on there, which counts before it is saved: at every change and
   * break.
   */
  'watch-feeds': v.tuple([v.string(), v.array(feed)]),
}

export const feedCalls = {
  /** The service's address; empty while the installation is not connected to it. */
  'get-service': v.tuple([]),
  'get-feed-token': ofAccount,
  'create-feed-token': ofAccount,
}

export interface FeedAnswers {
  'get-service': string
  /** Null while there is none. */
  'get-feed-token': string | null
  /** Null when there is one already. */
  'create-feed-token': string | null
}
