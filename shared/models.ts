/** A name that settings may still hold. */
interface OlderModel {
  /** The last day on which the service answers to the name. */
  servedUntil?: string
  /** What the service is asked for once it no longer knows the name. */
  successor?: string
}

interface ModelCatalogue {
  /** What a new instance starts with. */
  initial: string
  /** The maker's current models, the largest first. */
  current: string[]
  older: Record<string, OlderModel>
}

/** The models that answer chats, by engine. No other file names one. */
export const models = {
  GPT: {
    initial: 'gpt-4o-mini',
    current: ['gpt-6.2-astra', 'gpt-6.2-sol', 'gpt-6.1-terra', 'gpt-6-luna'],
    older: {
      'gpt-5.1': { servedUntil: '2027-04-01', successor: 'gpt-6.2-sol' },
      'gpt-5': { servedUntil: '2026-12-11', successor: 'gpt-6.2-sol' },
      'gpt-5-pro': { servedUntil: '2026-12-11', successor: 'gpt-6.2-sol' },
      'gpt-5-mini': { servedUntil: '2026-12-11', successor: 'gpt-6.1-terra' },
      'gpt-5-nano': { servedUntil: '2026-12-11', successor: 'gpt-6-luna' },
      'gpt-4.1': { servedUntil: '2027-01-14', successor: 'gpt-6-luna' },
      'gpt-4.1-mini': { servedUntil: '2027-01-14', successor: 'gpt-6-luna' },
      'gpt-4.1-nano': { servedUntil: '2026-10-23', successor: 'gpt-6-luna' },
      'gpt-4o': { servedUntil: '2027-01-14', successor: 'gpt-6-luna' },
      'gpt-4o-mini': { servedUntil: '2027-01-14', successor: 'gpt-6-luna' },
      'gpt-4-turbo': { servedUntil: '2026-10-23', successor: 'gpt-6.2-sol' },
      'gpt-3.5-turbo': { servedUntil: '2026-10-23', successor: 'gpt-6-luna' },
    },
  },
  GEMINI: {
    initial: 'gemini-2.5-flash',
    current: ['gemini-3.8-flash', 'gemini-3.6-flash', 'gemini-3.5-flash-lite'],
    older: {
      'gemini-2.5-pro': { servedUntil: '2026-12-01', successor: 'gemini-3.8-flash' },
      'gemini-2.5-flash': { servedUntil: '2026-12-01', successor: 'gemini-3.5-flash-lite' },
      'gemini-2.5-flash-lite': {},
      'gemini-2.0-flash': { servedUntil: '2026-12-01', successor: 'gemini-3.5-flash-lite' },
      'gemini-1.5-pro': { servedUntil: '2026-12-01', successor: 'gemini-3.8-flash' },
      'gemini-1.5-flash': { servedUntil: '2026-12-01', successor: 'gemini-3.5-flash-lite' },
    },
  },
  GROK: {
    initial: 'grok-2-latest',
    current: ['grok-4.7', 'grok-4.3', 'grok-4.20-non-reasoning'],
    older: {
      'grok-3-beta': { servedUntil: '2026-05-15', successor: 'grok-4.3' },
      'grok-3-fast-beta': { servedUntil: '2026-05-15', successor: 'grok-4.3' },
      'grok-3-mini-beta': { servedUntil: '2026-05-15', successor: 'grok-4.3' },
      'grok-3-mini-fast-beta': { servedUntil: '2026-05-15', successor: 'grok-4.3' },
      'grok-2-latest': { servedUntil: '2026-05-15', successor: 'grok-4.3' },
      'grok-2-1212': { servedUntil: '2026-05-15', successor: 'grok-4.3' },
      'grok-beta': { servedUntil: '2026-05-15', successor: 'grok-4.3' },
    },
  },
} satisfies Record<string, ModelCatalogue>
