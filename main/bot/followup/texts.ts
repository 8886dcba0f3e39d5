import { spokenLanguage } from '../llm/index.ts'

const portuguese = {
  howToOptOut: (keyword: string) => `- Se você não deseja mais receber alertas, responda com ${keyword}.`,
  howToSayBought: (keyword: string) => `- Se você já comprou ou adquiriu o produto, responda com ${keyword}.`,
  optedOut: 'Que pena! Você optou por não receber mais alertas. Até mais 😕',
  bought: 'Ótimo! Você já comprou. Não vou mais te incomodar 😅',
}

type Texts = typeof portuguese

const english: Texts = {
  howToOptOut: keyword => `- If you no longer want to receive these messages, reply with ${keyword}.`,
  howToSayBought: keyword => `- If you have already bought it, reply with ${keyword}.`,
  optedOut: 'What a pity! You will not receive these messages any more. Goodbye 😕',
  bought: 'Great! You have already bought it. I won’t bother you any more 😅',
}

const spanish: Texts = {
  howToOptOut: keyword => `- Si ya no quieres recibir estos mensajes, responde con ${keyword}.`,
  howToSayBought: keyword => `- Si ya lo has comprado, responde con ${keyword}.`,
  optedOut: '¡Qué pena! Ya no recibirás más mensajes de este tipo. ¡Hasta pronto! 😕',
  bought: '¡Genial! Ya lo has comprado. No te molestaré más 😅',
}

const texts = { pt: portuguese, en: english, es: spanish }

/** What customers read in a follow-up besides the owner's own words. */
export const textsOf = (instanceId: string): Texts => texts[spokenLanguage(instanceId)]
