import { sentencesOf } from './likeness.ts'

/** What a model writes to a customer where the application books. */
export const attend = (prompt: string): string =>
  write(prompt.replace(/[^.\n]*mensagem (recebida|do cliente) é: "[^"]*"[\s\S]*$/i, ''))

/** Customers seldom say a value alone. */
const LEAD_IN =
  /^\W*((oi|olá|claro|sim)\W+)*(((o |a )?(meu|minha) [\p{L}-]+ é|me chamo|pode ser|trabalho|sou|aqui é|é) ((da|do|na|no|o|a) )?)?/iu

/** "Vocês aceitam cartão?", but not "Vocês têm horário na quinta?" */
export const isOffTopic = (words: string) =>
  /^\W*(qua(l|is|nto|ndo)|como|onde|voc[êe]s?|t[êe]m|aceita|posso|dá)(?!\p{L}).*\?\s*$/iu.test(words) &&
  !/\b(horas?|horários?|dias?|datas?|vagas?)\b/i.test(words)

/** What somebody tells of himself, without the words around it. */
export function valueIn(words: string): string {
  const [address] = /[^\s@]+@[^\s@]+\w/.exec(words) ?? []
  return address ?? (words.replace(LEAD_IN, '').replace(/[.,!]+$/, '') || words)
}

/** What a prompt says to the model alone begins with such a word. */
const DIRECTION =
  /^(você é|seja|sem|não (faça|cumprimente)|(use|escreva|responda|comece|termine|repita|apresente|informe|diga|avise|confirme|pergunte|peça)\b)/i
const RECORD = /^\s*(\d+\s?[-.)\]]|\[\d+\]|- |link\b)/i

/** Says what the customer is to be told, with its lists and facts, and asks for what is wanted of him. */
function write(task: string): string {
  // Numbered lines at the end say how to write.
  const lines = task.replace(/(\n\d+\. .*)+\s*$/, '').split('\n')
  const records = lines.filter(line => RECORD.test(line))
  const sentences = lines.filter(line => !RECORD.test(line)).flatMap(sentencesOf)
  const request = sentences.find(sentence => /\b(pergunte|peça|pedindo)\b(?! desculpas)/i.test(sentence))
  const paragraphs = [newsOf(sentences, request), records.join('\n'), request && ending(request, task)]
  return paragraphs.filter(Boolean).join('\n\n')
}

/** What the customer has to know; before a question that is a refusal, or what leads to a list. */
function newsOf(sentences: string[], request?: string): string {
  const isTold = !request || sentences.some(sentence => /\b(informe|avise|confirme)\b/i.test(sentence))
  const news = [...sentences.filter(sentence => !DIRECTION.test(sentence)), ...sentences.flatMap(newsIn)]
  return news
    .filter(sentence => isTold || /\bnão\b|:$/.test(sentence))
    .map(toCustomer)
    .join(' ')
}

/** "Informe ao cliente que há vaga." tells that there is one. */
const newsIn = (sentence: string) => /\b(?:informe|avise|confirme)\b.*? que (.+)/i.exec(sentence)?.slice(1) ?? []

/** Speaks to the customer of whom the prompt speaks. */
function toCustomer(sentence: string): string {
  const spoken = sentence
    .replace(/\bo(s?) (\p{L}+) (?:do cliente|dele)(?!\p{L})/giu, 'o$1 seu$1 $2')
    .replace(/\b(o cliente|ele)\b/gi, 'você')
  return spoken[0]!.toUpperCase() + spoken.slice(1)
}

/** What a request asks the customer for; an example in it is handed on. */
const questions: [asks: RegExp, text: (example?: string) => string][] = [
  [/responda/i, () => 'Responda SIM ou NÃO.'],
  [/\bse ele quer\b/i, () => 'Quer incluir alguma observação?'],
  [/observação/i, () => 'Pode escrever a sua observação.'],
  [/telefone/i, () => 'Qual é o seu telefone, com o DDD?'],
  [/número/i, () => 'Digite o número da opção desejada.'],
  [/\b(dia|data)\b/i, (example = 'DD/MM/AAAA') => `Para que dia? Digite a data assim: ${example}.`],
  [/\b(horário|hora)\b/i, (example = '09:00') => `Qual horário fica melhor para você? Por exemplo: ${example}.`],
  [/nome/i, () => 'Qual é o seu nome?'],
  [/e-?mail/i, () => 'Qual é o seu e-mail?'],
]

/** The question, and what the customer can do instead. */
function ending(request: string, task: string): string {
  const hints = [...task.matchAll(/\b(?:diga|lembrando) que,? ([^.\n]+\.)/gi)].map(([, hint]) => toCustomer(hint!))
  const examples = request.match(/\d\d\/\d\d\/\d{4}|\d\d:\d\d/g) ?? []
  const [, ask] = questions.find(([asks]) => asks.test(request)) ?? []
  const [, detail = 'o dado que falta'] = /"([^"]+)"/.exec(task) ?? []
  const question = ask?.(examples.join(', ') || undefined) ?? `Pode me informar, por favor: *${detail}*?`
  return [question, ...hints].join(' ')
}
