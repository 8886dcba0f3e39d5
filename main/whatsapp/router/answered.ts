/** The ids of the messages that turns were about, by chat; each list lasts for a day. */
export const messagesIdsAlreadyAnswered = new Map<string, string[]>()
