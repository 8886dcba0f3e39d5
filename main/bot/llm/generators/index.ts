import { numberToCall } from '../../../../shared/phone-numbers.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { settings } from '../../../state.ts'
import { askOnce, type Caller, type OneShot } from '../one-shot.ts'
import {
  campaignInstructions,
  campaignPrompt,
  captionInstructions,
  captionPrompt,
  customInstructions,
  customPrompt,
  followUpInstructions,
  followUpPrompt,
  readingInstructions,
  summaryInstructions,
  summaryPrompt,
} from './texts.ts'

interface Generator<Request> extends OneShot {
  prompt(request: Request, record: InstanceSettings): string
}

/** Makes a service that gives a text, or nothing where the engine has none or fails: what stands in is the caller's. */
function generator<Request extends object>(service: Generator<Request>) {
  return async (request: Request & Caller & { learnsWhy?(error: unknown): void }): Promise<string | undefined> => {
    const record = settings.get(request.instanceId)!
    const writing = `${service.name} (${request.AI_SELECTED ?? record.AI_SELECTED})`
    try {
      const text = await askOnce(service, service.prompt(request, record), request)
      console.log(`📝 ${writing}:`, request.isWhole ? `${text?.length} letras` : text)
      return text
    } catch (error) {
      console.error(`❌ ${writing}:`, error)
      request.learnsWhy?.(error)
      return undefined
    }
  }
}

/** The text that goes with a file which a customer has asked for. */
export const generateMessageWithGPT = generator<{ fileName: string; currentMessage: string }>({
  prompt: ({ fileName, currentMessage }, { LANG }) => captionPrompt(fileName, currentMessage, LANG),
  instructions: () => captionInstructions,
  name: 'Arquivo',
})

/** Whatever the prompt asks for: a message to a customer, a value out of the customer's words, a training text. */
export const generateCustomResponse = generator<{ prompt: string; clientMessage: string }>({
  prompt: ({ prompt, clientMessage }, { LANG }) => customPrompt(prompt, clientMessage, LANG),
  instructions: customInstructions,
  name: 'Resposta personalizada',
  isNamelessFor: 'GEMINI',
})

/** A follow-up for a customer who has gone silent, from the text that the owner has written for this step. */
export const generateCustomResponseFollowUp = generator<{ prompt: string }>({
  prompt: ({ prompt }, record) => followUpPrompt(prompt, record),
  instructions: followUpInstructions,
  model: { GPT: 'MODEL_IA_FOLLOW_UP', GROK: 'MODEL_IA_FOLLOW_UP' },
  name: 'Follow-up',
  isNamelessFor: 'GROK',
})

/** A campaign's text in other words. */
export const generateCustomResponseDisparoInteligente = generator<{ prompt: string }>({
  prompt: ({ prompt }, { LANG }) => campaignPrompt(prompt, LANG),
  instructions: campaignInstructions,
  model: { GPT: 'MODEL_IA_DISPARO_INTELIGENTE', GROK: 'MODEL_IA_DISPARO_INTELIGENTE' },
  name: 'Campanha',
})

/** What a customer wants, told to the business. */
export const generateCustomResponseRESUMO_CONVERSA = generator<{ activeChatId: string; historico: string[] }>({
  prompt: ({ activeChatId, historico }, { LANG }) =>
    summaryPrompt(historico.join('\n'), numberToCall(activeChatId), LANG),
  instructions: summaryInstructions,
  name: 'Resumo',
  isNamelessFor: 'GROK',
})

/** What a customer's words tell a dialogue, as the prompt asks for it. */
export const readWords = generator<{ prompt: string }>({
  name: 'Diálogo',
  prompt: ({ prompt }) => prompt,
  instructions: () => readingInstructions,
  temperature: 0.1,
  isWhole: true,
})
