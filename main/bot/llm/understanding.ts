import { askOnce, type Caller, type OneShot } from './one-shot.ts'

const service: OneShot = {
  instructions: () =>
    'Você lê mensagens de clientes para um programa e responde somente com o que ele pede, sem explicações.',
  temperature: 0.1,
  neutral: true,
  name: 'Diálogo',
}

/** What a model reads in a customer's words; nothing where it gives no answer, or cannot be asked. */
export async function readWords(prompt: string, caller: Caller): Promise<string | undefined> {
  try {
    return await askOnce(service, prompt, caller)
  } catch (error) {
    console.error('❌ O modelo não leu a resposta do cliente:', error)
    return undefined
  }
}
