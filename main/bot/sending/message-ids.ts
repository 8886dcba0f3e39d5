import { LatestMap } from '../../latest-map.ts'

/** The application's own messages; any other text from the account was written by its owner. */
const sentMessageIds = new LatestMap<string, true>(50_000)

export const hasSentMessagesIds = (id: string): boolean => sentMessageIds.has(id)

export const rememberSent = (id: string) => sentMessageIds.set(id, true)
