import { DAY_MS } from '../../shared/units.ts'
import type { Question } from './service.ts'

/** A model that a maker serves, with the rules that its requests have to keep. */
export interface Model {
  serves: Question['kind']
  /** The last day of its service. */
  until?: string
  /** Served to keys of old accounts only, and no key of this world is one. */
  isClosed?: boolean
  /** How hard it can be told to think; a model without this entry does not think. */
  efforts?: string[]
  /** How hard it thinks where it is told nothing. */
  usualEffort?: string
  readsPictures?: boolean
  /** How long a request may be, where that is less than with the maker's other models. */
  mostTokens?: number
}

const thinking = ['low', 'medium', 'high', 'xhigh']
const thinkingOrNot = ['none', ...thinking]

const chat = (rules: Omit<Model, 'serves'> = {}): Model => ({ serves: 'reply', readsPictures: true, ...rules })

export const models: Record<'openai' | 'gemini' | 'xai', Record<string, Model>> = {
  openai: {
    'gpt-6.3-astra': chat({ efforts: thinking }),
    'gpt-6.2-astra': chat({ efforts: thinking }),
    'gpt-6.2-sol': chat({ efforts: thinking }),
    'gpt-6.1-terra': chat({ efforts: thinkingOrNot }),
    'gpt-6-luna': chat({ efforts: thinkingOrNot }),
    'gpt-5.1': chat({ efforts: ['none', 'low', 'medium', 'high'], until: '2027-04-01' }),
    'gpt-5': chat({ efforts: thinking, until: '2026-12-11' }),
    'gpt-5-pro': chat({ efforts: thinking, until: '2026-12-11' }),
    'gpt-5-mini': chat({ efforts: thinking, until: '2026-12-11' }),
    'gpt-5-nano': chat({ efforts: thinking, until: '2026-12-11' }),
    'gpt-4o': chat({ until: '2027-01-14' }),
    'gpt-4o-mini': chat({ until: '2027-01-14' }),
    'gpt-4.1': chat({ until: '2027-01-14' }),
    'gpt-4.1-mini': chat({ until: '2027-01-14' }),
    'gpt-4.1-nano': chat({ until: '2026-10-23' }),
    'gpt-4-turbo': chat({ until: '2026-10-23' }),
    'gpt-3.5-turbo': chat({ until: '2026-10-23', readsPictures: false }),
    'gpt-transcribe': { serves: 'transcription' },
    'whisper-1': { serves: 'transcription', until: '2027-02-26' },
    'gpt-4o-mini-tts': { serves: 'speech', until: '2027-01-05' },
    'tts-1': { serves: 'speech', until: '2027-01-05' },
  },
  gemini: {
    'gemini-3.8-flash': chat({ efforts: ['LOW', 'MEDIUM', 'HIGH'], usualEffort: 'MEDIUM' }),
    'gemini-3.6-flash': chat({ efforts: ['MINIMAL', 'LOW', 'MEDIUM', 'HIGH'], usualEffort: 'MEDIUM' }),
    'gemini-3.5-flash-lite': chat({ efforts: ['MINIMAL', 'LOW', 'MEDIUM', 'HIGH'], usualEffort: 'MINIMAL' }),
    'gemini-2.5-flash-lite': chat({ isClosed: true }),
    'gemini-2.5-pro': chat({ until: '2026-12-01' }),
    'gemini-2.5-flash': chat({ until: '2026-12-01' }),
    'gemini-2.0-flash': chat({ until: '2026-12-01' }),
    'gemini-1.5-pro': chat({ until: '2026-12-01' }),
    'gemini-1.5-flash': chat({ until: '2026-12-01' }),
    'gemini-3.8-flash-tts': { serves: 'speech', mostTokens: 8192 },
    'gemini-3.8-flash-lite-tts': { serves: 'speech', mostTokens: 8192 },
    'gemini-3.1-flash-image': { serves: 'drawing' },
  },
  xai: {
    'grok-4.7': chat({ efforts: thinking }),
    'grok-4.3': chat({ efforts: ['none', 'low', 'medium', 'high'] }),
    'grok-4.20-non-reasoning': chat(),
  },
}

export const isRetired = ({ until }: Model, at: Date) => Boolean(until) && at.getTime() >= Date.parse(until!) + DAY_MS
