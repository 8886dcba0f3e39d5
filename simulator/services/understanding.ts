import { closest } from './likeness.ts'
import { isOffTopic } from './receptionist.ts'
import { todayIn, wishSpoken } from './spoken.ts'

const GIVES_UP = /\b(desist\w*|deixa (pra|para) l[áa]|n[ãa]o quero mais|esquece)(?!\p{L})/iu
const REFUSES = /^\W*(n[ãa]o|nada|nenhuma)(\P{L}+\p{L}+){0,2}\P{L}*$/iu
const AGREES = /^\W*(sim|claro|pode|quero|isso)([^\p{L}\d]+\p{L}+){0,3}\P{L}*$/iu
const WANTS_ELSE =
  /(?<!\p{L})(quero|queria|preciso|gostaria de|me (manda|envia)) (falar|cancelar|saber|ver|um atendente|o|a|\d+)(?!\p{L})/iu
const LATER = /(?<!\p{L})(vou|deixa eu) (procurar|achar|pegar|ver)(?!\p{L})/iu
const CHANGES = /\b(mudar|trocar|prefiro|melhor|na verdade)\b/i

/** Whether a prompt has a customer's words sorted. */
export const isReading = (prompt: string): boolean => /escreveu a (um cliente|uma loja) pelo WhatsApp:/.test(prompt)

/** Sorts a customer's answer to what a shop has asked him, as the application's prompt wants it. */
export function understand(prompt: string): string {
  const [, wish] = /já está cuidando disto: (.+?)\. Em quais/.exec(prompt) ?? []
  if (wish) return partsBeside(wish, prompt)
  const [, asked = '', , said = ''] = prompt.split('"""\n')
  const words = said.trim()
  const [, form = ''] = /responda apenas com (.+)\.$/m.exec(prompt) ?? []
  const isAboutTime = /DD\/MM|HH:mm/i.test(form)
  const [, change] = /^([A-Z]+): .*\b(mudar|trocar)\b/m.exec(prompt) ?? []
  if (GIVES_UP.test(words)) return 'DESISTE'
  if (isOffTopic(words) || (/\?\s*$/.test(words) && !isAboutTime)) return 'PERGUNTA'
  if (change && CHANGES.test(words)) return change
  if (LATER.test(words) && prompt.includes('DEPOIS:')) return 'DEPOIS'
  if (REFUSES.test(words)) return 'NÃO'
  const time = isAboutTime && wishSpoken(words, todayIn(prompt), !/DD\/MM/i.test(form))
  if (time) return time
  if (AGREES.test(words)) return 'SIM'
  if (WANTS_ELSE.test(words)) return 'OUTRO'
  if (isAboutTime) return 'CONFUSO'
  return /\bnúmero\b/.test(form) ? numberOf(words, asked) : form === 'RESPOSTA' ? form : words
}

const ASKS = /\?|(?<!\p{L})(me (manda|envia|diz)|quero|queria|preciso|gostaria|quanto|qual)(?!\p{L})/iu

/** The numbers of the parts in which a customer asks for something that has to do with no word of the wish. */
function partsBeside(wish: string, prompt: string): string {
  const parts = [...prompt.matchAll(/^(\d+)\. (.+)$/gm)]
  const others = parts.filter(([, , words]) => ASKS.test(words!) && closest(words!, [wish]) < 0)
  return others.map(([, number]) => number).join(',') || '0'
}

/** The entry of a numbered list that somebody names in words of his own. */
function numberOf(words: string, list: string): string {
  const entries = [...list.matchAll(/^\W*(\d+)\W+(.+)$/gm)].map(([, number, text]) => ({ number, text: text! }))
  const entry =
    entries[
      closest(
        words,
        entries.map(({ text }) => text),
      )
    ]
  return entry?.number ?? 'CONFUSO'
}
