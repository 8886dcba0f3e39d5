/** What keeps an account's customers from being answered, or its owner from writing to new ones. One is told at a time. */
export type Trouble = AssistantTrouble | 'limited' | 'banned' | 'blocked' | 'loggedOut' | 'usedElsewhere' | 'outdated'

/** The service of the account's model does not answer it. */
export type AssistantTrouble = 'noKey' | 'refusedKey' | 'noCredit'
