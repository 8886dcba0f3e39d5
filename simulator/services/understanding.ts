import { closest } from './likeness.ts'
import { isOffTopic, valueIn } from './receptionist.ts'
import { todayIn, wishSpoken } from './spoken.ts'

const GIVES_UP = /\b(desist\w*|deixa (pra|para) l[áa]|n[ãa]o quero mais|esquece|sair d[oa])(?!\p{L})/iu
const REFUSES = /^\W*((n[ãa]o|no(pe)?|nah|nada|nenhuma?)(\P{L}+\p{L}+){0,2}|s[óo] isso( mesmo)?)\P{L}*$/iu
const AGREES =
  /^\W*((sim|claro|pode|isso|aham|uhum|blz|beleza|bora|fechado)([^\p{L}\d]+\p{L}+){0,3}|quero( sim)?)\P{L}*$/iu
const WANTS_ELSE =
  /(?<!\p{L})(quero|queria|preciso|gostaria de|me (manda|envia)) (falar|cancelar|saber|ver|um atendente|o|a|\d+)(?!\p{L})/iu
const THANKS = /^\W*((muito|ok|blz|beleza)\W+)*(obrigad[oa]|brigad[oa]|obg|valeu)\W*$/i
const ANY = /tanto faz|(?<!\p{L})qualquer (uma?|hora|horário)(?!\p{L})|quem (es)?tiver livre/iu
const LATER =
  /(?<!\p{L})(vou|deixa eu) (procurar|achar|pegar|ver)(?!\p{L})|^\W*(pera|espera)(?!\p{L})|^\W*(oi|olá|bom dia|boa (tarde|noite))\W*$/iu
const SETTLED =
  /(?<!\p{L})(combinado|resolvid[oa]|hoje n[ãa]o|n[ãa]o,? obrigad[oa]|já (comprei|busquei|consegui))(?!\p{L})/iu
const WANTS_ANSWER = /\?|(?<!\p{L})(quer(o|ia)|preciso|marca)(?!\p{L})/iu
const UNSURE = /n[ãa]o sei/i
const CHANGES = /(?<!\p{L})(mudar|trocar|prefiro|melhor|na (verdade|vdd)|não dá)(?!\p{L})/iu
const WITH_SOMEBODY = /(?<!\p{L})com (?:[ao] )?(\p{L}+)/iu
const SOMEBODY_ELSE = /(?<!\p{L})outr[oa] (profissional|pessoa)(?!\p{L})/iu
const HOUR_ALONE = /^\W*([àa]s )?\d{1,2}(h|:)(\d\d)?\W*$/iu
const OLDER = /(?<!\p{L})(ver|cancelar|desmarcar) (o|os|um|meus?) .*(que (eu )?(já )?(tenho|marquei)|d[eao] \p{L}+)/iu
const ASKS_PRICE = /(?<!\p{L})(quanto (custa|é|fica|sai)|qual (é )?o (preço|valor))(?!\p{L})/iu
/** Who asks for a free hour says what he wants. */
const ASKS_FOR_TIME = /(?<!\p{L})t[êe]m (\p{L}+ )?(vaga|hor[áa]rio|hora|com)(?!\p{L})/iu
const UNSOLVED = /(?<!\p{L})ninguém (me )?(respond|resolv)/iu
const ASKS_HOURS =
  /(?<!\p{L})(quais|que|tem outros) (dias|horários)(?!\p{L})|^\W*((d[ae]|à|na) )?(manhã|tarde|noite|semana que vem)\P{L}*$/iu

/** Whether a prompt has a customer's words sorted. */
export const isReading = (prompt: string): boolean => /escreveu a (um cliente|uma loja) pelo WhatsApp:/.test(prompt)

/** Stands before what was written earlier: its "amanhã" may be today. */
const mark = /\[Escrito em (\d\d\/\d\d\/\d{4}).*\]\n/
const dayIn = (prompt: string): Date => {
  const [, date] = mark.exec(prompt) ?? []
  return date ? new Date(date.split('/').reverse().join('-')) : todayIn(prompt)
}

/** Sorts a customer's answer to what a shop has asked him, as the application's prompt wants it. */
export function understand(prompt: string): string {
  if (prompt.includes('Um bom vendedor')) return isOpen(prompt) ? 'SIM' : 'NÃO'
  if (prompt.includes('ainda não tem resposta')) return WANTS_ANSWER.test(lastWords(prompt)) ? 'SIM' : 'NÃO'
  const [, wish] = /já está cuidando disto: (.+?)\. Em quais/.exec(prompt) ?? []
  if (wish) return partsBeside(wish, prompt)
  const [, asked = '', , said = ''] = prompt.split('"""\n')
  const words = said.replace(mark, '').trim()
  const [, first = '', other = ''] = /^(.+?)(?:(?<=[.!,])\s+|\n|\s(?=e ))(.+)$/s.exec(words) ?? []
  const [answer, besides] = [first, other].map(part => sort(part, asked, prompt))
  const isElsewhere = ['PERGUNTA', 'OUTRO'].includes(besides!)
  // "Duda", "na verdade às 16h"
  const isCorrected = /^[A-Z]+ \d/.test(besides!) && words.includes('\n') && !CHANGES.test(first)
  const isBoth = first && !noAnswers.has(answer!) && (isElsewhere || isCorrected)
  return isBoth && prompt.includes('TAMBÉM') ? `${answer}\nTAMBÉM: ${other}` : sort(words, asked, prompt)
}

/** What the customer has written last. */
const lastWords = (conversation: string): string => /.*^Cliente: (.+?)$/ms.exec(conversation)?.[1] ?? ''

/** Whether a customer has not refused in the end, nor told that he has what he wanted. */
function isOpen(conversation: string): boolean {
  const words = lastWords(conversation)
  return !REFUSES.test(words) && !SETTLED.test(words)
}

/** "No mesmo horário" is that of the appointment which the prompt names. */
function withSameHour(words: string, prompt: string): string {
  const [, hour] = /está marcado para \S+ (\d\d:\d\d)/.exec(prompt) ?? []
  return hour ? words.replace(/(mesm[oa]|msm) (hor[áa]rio|hora|hr)/i, `às ${hour}`) : words
}

const noAnswers = new Set(['PERGUNTA', 'DEPOIS', 'OUTRO', 'DESISTE', 'CONFUSO'])

/** What a prompt wants to know, and what else it lets a model answer. */
function questionOf(asked: string, prompt: string) {
  const [, form = ''] = /responda apenas com (.+)\.$/m.exec(prompt) ?? []
  const isForEntry = /\bnúmero\b/.test(form)
  const isAboutTime = !isForEntry && /DD\/MM|HH:mm/i.test(form)
  const isAboutHour = isAboutTime && !/em que dia/.test(prompt)
  const timeIn = (words: string) => wishSpoken(withSameHour(words, prompt), dayIn(prompt), isAboutHour)
  /** The word in capitals that stands for such a meaning, and what the meaning names. */
  const wordFor = (meaning: string) => new RegExp(`^([A-Z]+): ${meaning}`, 'm').exec(prompt)?.slice(1) ?? []
  return { asked, prompt, form, isForEntry, isAboutTime, timeIn, wordFor }
}
type Question = ReturnType<typeof questionOf>

function sort(words: string, asked: string, prompt: string): string {
  const question = questionOf(asked, prompt)
  return firstWishIn(words, question) ?? whatElseIn(words, question) ?? answerIn(words, question)
}

/** What a customer wants before he answers, if anything. */
function firstWishIn(words: string, { timeIn, wordFor }: Question): string | undefined {
  const [unsolved] = wordFor('.*problema que a loja')
  if (unsolved && UNSOLVED.test(words)) return unsolved
  const [another] = wordFor('.* outro agendamento')
  if (another && /(?<!\p{L})[oa] outr[oa]$/iu.test(words)) return another
  if (GIVES_UP.test(words)) return 'DESISTE'
  const [hours] = wordFor('ele pergunta que dias')
  if (hours && ASKS_HOURS.test(words)) return hours
  const [colleague, names = ''] = wordFor('.* outro profissional: (.+?) \\(')
  const [, person = ''] = WITH_SOMEBODY.exec(words) ?? []
  const isNamed = person !== '' && names.toLowerCase().split(/[ ,]+/).includes(person.toLowerCase())
  if (colleague && (isNamed || SOMEBODY_ELSE.test(words))) return `${colleague}: ${person} ${timeIn(words)}`.trim()
  const [change] = wordFor(TO_CHANGE)
  return change && CHANGES.test(words) && timeIn(words) ? `${change} ${timeIn(words)}` : undefined
}

const TO_CHANGE = '.*\\b(mudar|trocar|outro dia)\\b'

/** What he says in place of an answer. */
function whatElseIn(words: string, question: Question): string | undefined {
  const { asked, prompt, isForEntry, isAboutTime, timeIn, wordFor } = question
  const asks = words.includes('?') && !isAboutTime && !(isForEntry && ASKS_FOR_TIME.test(words))
  if (isOffTopic(words) || ASKS_PRICE.test(words) || asks) return 'PERGUNTA'
  if (ANY.test(words) && prompt.includes('se tanto faz')) return isForEntry ? '1' : /\d\d:\d\d/.exec(asked)![0]
  const [older] = wordFor('.*já marcado antes')
  if (older && OLDER.test(words)) return older
  const [elsewhere, others = ''] = wordFor('ele não quer .*, mas (.+)$')
  if (elsewhere && others.match(/\p{L}{2,}r(?!\p{L})/gu)?.some(verb => words.includes(verb))) return elsewhere
  const [change] = wordFor(TO_CHANGE)
  const isChange = CHANGES.test(words) || (!isAboutTime && HOUR_ALONE.test(words))
  if (change && isChange) return `${change} ${timeIn(words)}`.trim()
  if (LATER.test(words)) return 'DEPOIS'
  return REFUSES.test(words) && !UNSURE.test(words) ? 'NÃO' : undefined
}

function answerIn(words: string, { asked, form, isForEntry, isAboutTime, timeIn }: Question): string {
  const answer = isForEntry
    ? numberOf(words, asked, timeIn(words).slice(0, 10))
    : isAboutTime && timeIn(entryNumbered(words, asked) ?? words)
  if (answer)
    return isForEntry && /DD\/MM/.test(form) ? `${answer} ${timeIn(words.replace(/^\d+$/m, ''))}`.trim() : answer
  if (AGREES.test(words) || (form === 'SIM ou NÃO' && /(?<!\p{L})(sim|tem|pode)(?!\p{L})/iu.test(words))) return 'SIM'
  if (WANTS_ELSE.test(words) || THANKS.test(words)) return 'OUTRO'
  if (isAboutTime || isForEntry || form === 'SIM ou NÃO' || !/\p{L}/u.test(words)) return 'CONFUSO'
  return form === 'RESPOSTA' ? form : valueIn(words)
}

const ASKS = /\?|(?<!\p{L})(me (manda|envia|diz)|quero|queria|preciso|gostaria|quanto|qual)(?!\p{L})/iu

/** The numbers of the parts in which a customer asks for something that has to do with no word of the wish. */
function partsBeside(wish: string, prompt: string): string {
  const parts = [...prompt.matchAll(/^(\d+)\. (.+)$/gm)]
  const others = parts.filter(([, , words]) => ASKS.test(words!) && closest(words!, [wish]) < 0)
  return others.map(([, number]) => number).join(',') || '0'
}

/** What people say in place of the words of a list. */
const synonyms: [RegExp, string][] = [
  [/(?<!\p{L})(marcar|reservar)/giu, 'agendar'],
  [/(?<!\p{L})desmarcar/giu, 'cancelar'],
  [/(?<!\p{L})(remarcar|mudar)/giu, 'reagendar'],
  [/(?<!\p{L})ver(?!\p{L})/giu, 'consultar'],
]

const entriesOf = (list: string) =>
  [...list.matchAll(/^\W*(\d+)\W+(.+)$/gm)].map(([, number, text]) => ({ number, text: text! }))

/** The number of the entry that somebody names in words of his own. */
function numberOf(words: string, list: string, day: string): string | undefined {
  const entries = entriesOf(list)
  const texts = entries.map(({ text }) => text)
  const inTheirWords = synonyms.reduce((text, [own, word]) => text.replace(own, word), words)
  // "Cancelar o horário" is nearer to "Cancelar um agendamento" than to "Agendar um horário".
  const does = entries.find(({ text }) =>
    inTheirWords
      .toLowerCase()
      .split(/\P{L}+/u)
      .includes(text.toLowerCase().split(' ')[0]!),
  )
  const typed = entries.find(({ number, text }) => words.split('\n').includes(number!) || (day && text.includes(day)))
  if (typed) return typed.number
  // "Esse mesmo"
  if (entries.length === 1 && /^\W*(esse|este|[ée] o único)(?!\p{L})/iu.test(words)) return entries[0]!.number
  return (does ?? entries[closest(inTheirWords, texts)])?.number
}

/** "2" may stand for an entry of the list that the customer was shown. */
const entryNumbered = (words: string, list: string): string | undefined =>
  entriesOf(list).find(({ number }) => number === words)?.text
