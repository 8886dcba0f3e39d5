import * as v from 'valibot'

/** Why an account's assistant cannot answer: the service refuses the key, no balance is left, or nobody is reached. */
export type AssistantTrouble = 'key' | 'balance' | 'service'

export const assistantCalls = {
  /** Asks the chosen engine's service, with the settings as they are saved. */
  'check-assistant': v.tuple([v.string()]),
}

export interface AssistantAnswers {
  'check-assistant': AssistantTrouble | null
}

export interface AssistantNotices {
  /** Comes with every change, and for each account in trouble to a page that has just loaded. */
  'assistant-trouble': [{ instanceId: string; trouble: AssistantTrouble | null }]
}
