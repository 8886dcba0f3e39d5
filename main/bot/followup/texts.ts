/*
 * Holds, in three languages, what customers and staff read about the follow-ups. The two lines on
 * how to leave are put below a step's text, the farewells answer a customer who has left, and the
 * notices tell the staff who entered or left. Callers pick the language through the account's id.
 */
import type { asCalled } from '../notices/index.ts'
import { byLanguage } from '../util/index.ts'

/**
 * Taken from what asCalled returns, so a change to its fields shows up here when types are
 * checked.
 */
type Called = ReturnType<typeof asCalled>

/** The texts that stand beside the owner's own words in a follow-up, and the notices to his staff. */
export const textsOf = byLanguage({
  pt: {
    // The dash makes it a list line, since both ways out may stand one below the other. The
    // keyword arrives trimmed and not empty.
    howToOptOut: (keyword: string) => `- Se você não deseja mais receber alertas, responda com ${keyword}.`,
    howToSayBought: (keyword: string) => `- Se você já comprou ou adquiriu o produto, responda com ${keyword}.`,
    optedOut: 'Que pena! Você optou por não receber mais alertas. Até mais 😕',
    bought: 'Ótimo! Você já comprou. Não vou mais te incomodar 😅',

    // The minutes are the silence measured, rounded down, not the owner's setting: with 60 set and
    // 75 passed, the notice says 75.
    hasEntered: ({ name, number }: Called, minutes: number) =>
      `O cliente: ${name}, número: ${number} entrou no funil de follow-up após ${minutes} minutos de inatividade.`,
    // A text for the staff, unlike the check of the same name on a record. It names a fixed label,
    // not the owner's keyword.
    hasOptedOut: ({ name, number }: Called) => `O cliente: ${name}, número: ${number} saiu do follow-up com OPT-OUT.`,
    hasBought: ({ name, number }: Called) =>
      `O cliente: ${name}, número: ${number} saiu do follow-up com o evento COMPROU.`,
  },
  en: {
    // The keyword stays untranslated in each language, because the customer's answer is compared
    // with that same setting.
    howToOptOut: keyword => `- If you no longer want to receive these messages, reply with ${keyword}.`,
    howToSayBought: keyword => `- If you have already bought it, reply with ${keyword}.`,
    optedOut: 'What a pity! You will not receive these messages any more. Goodbye 😕',
    bought: 'Great! You have already bought it. I won’t bother you any more 😅',

    hasEntered: ({ name, number }, minutes) =>
      `Customer: ${name}, number: ${number}, has entered the follow-up funnel after ${minutes} minutes of silence.`,
    hasOptedOut: ({ name, number }) => `Customer: ${name}, number: ${number}, has left the follow-ups: opt-out.`,
    hasBought: ({ name, number }) => `Customer: ${name}, number: ${number}, has left the follow-ups: already bought.`,
  },
  es: {
    howToOptOut: keyword => `- Si ya no quieres recibir estos mensajes, responde con ${keyword}.`,
    howToSayBought: keyword => `- Si ya lo compraste, responde con ${keyword}.`,
    optedOut: '¡Qué pena! Ya no recibirás más mensajes de este tipo. ¡Hasta pronto! 😕',
    bought: '¡Genial! Ya lo compraste. No te molestaré más 😅',

    hasEntered: ({ name, number }, minutes) =>
      `Cliente: ${name}, número: ${number}, entró en el embudo de seguimiento tras ${minutes} minutos de inactividad.`,
    hasOptedOut: ({ name, number }) => `Cliente: ${name}, número: ${number}, salió del seguimiento: opt-out.`,
    hasBought: ({ name, number }) => `Cliente: ${name}, número: ${number}, salió del seguimiento: ya compró.`,
  },
})
