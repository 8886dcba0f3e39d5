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
  summaryInstructions,
  summaryPrompt,
} from './texts.ts'

interface Generator<Request> extends OneShot {
  /** What is written, for the log. */
  writes(request: Request): string
  prompt(request: Request, instance: InstanceSettings): string
}

/** Makes a service that gives a text, or nothing where the engine has none or fails: what stands in is the caller's. */
function generator<Request extends object>(service: Generator<Request>) {
  return async (request: Request & Caller): Promise<string | undefined> => {
    const { AI_SELECTED, instanceId, isWhole } = request
    try {
      const prompt = service.prompt(request, settings.get(instanceId)!)
      console.log(`📝 Gerando ${service.writes(request)} com ${AI_SELECTED}, prompt de ${prompt.length} caracteres`)
      const text = await askOnce(service, prompt, request)
      if (!text) console.warn(`⚠️ ${AI_SELECTED} não deu nenhuma resposta válida`)
      else console.log(`✅ Resposta de ${AI_SELECTED}: ${isWhole ? `${text.length} caracteres` : `"${text}"`}`)
      return text
    } catch (error) {
      console.error(`❌ Erro ao gerar a resposta com ${AI_SELECTED}:`, error)
      return undefined
    }
  }
}

/** The text that goes with a file which a customer has asked for. */
export const generateMessageWithGPT = generator<{ fileName: string; currentMessage: string }>({
  writes: ({ fileName }) => `a mensagem do arquivo "${fileName}"`,
  prompt: ({ fileName, currentMessage }, { LANG }) => captionPrompt(fileName, currentMessage, LANG),
  instructions: () => captionInstructions,
  label: 'Arquivo',
})

/** Whatever the prompt asks for: a message to a customer, a value out of the customer's words, a training text. */
export const generateCustomResponse = generator<{ prompt: string; clientMessage: string }>({
  writes: ({ clientMessage }) => `a resposta a uma mensagem de ${clientMessage.length} caracteres`,
  prompt: ({ prompt, clientMessage }, { LANG }) => customPrompt(prompt, clientMessage, LANG),
  instructions: customInstructions,
  label: { GROK: 'Resposta personalizada' },
})

/** A follow-up for a customer who has gone silent, from the text that the owner has written for this step. */
export const generateCustomResponseFollowUp = generator<{ prompt: string }>({
  writes: () => 'o follow-up',
  prompt: ({ prompt }, instance) => followUpPrompt(prompt, instance),
  instructions: followUpInstructions,
  model: { GPT: 'MODEL_IA_FOLLOW_UP', GROK: 'MODEL_IA_FOLLOW_UP' },
  label: { GEMINI: 'Follow-up' },
})

/** A campaign's text in other words. */
export const generateCustomResponseDisparoInteligente = generator<{ prompt: string }>({
  writes: () => 'o texto da campanha',
  prompt: ({ prompt }, { LANG }) => campaignPrompt(prompt, LANG),
  instructions: campaignInstructions,
  model: { GPT: 'MODEL_IA_DISPARO_INTELIGENTE' },
  label: 'Campanha',
})

/** What a customer wants, told to the business. */
export const generateCustomResponseRESUMO_CONVERSA = generator<{ activeChatId: string; historico: string[] }>({
  writes: () => 'o resumo da conversa',
  prompt: ({ activeChatId, historico }, { LANG }) =>
    summaryPrompt(historico.join('\n'), numberToCall(activeChatId), LANG),
  instructions: summaryInstructions,
  label: { GEMINI: 'Resumo' },
})
