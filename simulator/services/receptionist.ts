import { sentencesOf } from './likeness.ts'
import { dateSpoken, timeSpoken, todayIn } from './spoken.ts'

/** What a model answers where the application books: a value out of the customer's words, or a text for the customer. */
export function attend(prompt: string): string {
  const task = prompt.replace(/[^.\n]*mensagem (recebida|do cliente) é: "[^"]*"[\s\S]*$/i, '')
  return /\b(extraia|(responda|retorne) (apenas|somente|só))\b/i.test(task) ? read(task) : write(task)
}

/** Customers seldom say a value alone. */
const LEAD_IN =
  /^\W*((oi|olá|claro|sim)\W+)*((o |a )?(meu|minha) [\p{L}-]+ é|me chamo|pode ser|trabalho|sou|aqui é|é)? ?((da|do|na|no|o|a) )?/iu

function read(task: string): string {
  const [, words = ''] = /: "([^"]*)"/.exec(task) ?? []
  const [refusal] = /\b[A-Z]{5,}\b/.exec(task) ?? []
  if (refusal) return /^\W*(não|nao|nada|nenhuma|sem)\b/i.test(words) ? refusal : words
  if (/DD\/MM/.test(task)) return dateSpoken(words, todayIn(task)) ?? 'não'
  if (/HH:mm/i.test(task)) return timeSpoken(words) ?? 'não'
  const [address] = /[^\s@]+@[^\s@]+\w/.exec(words) ?? []
  return address ?? words.replace(LEAD_IN, '').replace(/[.!]+$/, '')
}

const outcomes: [fits: RegExp, text: string][] = [
  [/não (está|estão) disponíve/i, 'Esse horário não está disponível.'],
  [/\berro\b|não foi/i, 'Desculpe, não consegui fazer isso agora. Por favor, tente de novo mais tarde.'],
  [/cancelado/i, 'Pronto, o seu agendamento foi cancelado. ✅'],
  [/(remarcado|reagendado|alterado)/i, 'Pronto, o seu agendamento foi remarcado! ✅'],
  [/confirmado/i, 'Pronto, o seu agendamento está confirmado! ✅'],
]

/** A line of a list, or a fact; numbered directions are neither. */
const isRecord = (line: string) =>
  /^\s*(\d+\s?[-.)\]]|\[\d+\]|- |link\b)/i.test(line) &&
  !/^\s*\d+\. (escreva|comece|repita|inclua|não|use|seja|responda|termine)\b/i.test(line)

function write(task: string): string {
  const records = task.split('\n').filter(isRecord).join('\n')
  const request = sentencesOf(task).find(sentence => /\b(pergunte|peça|solicite|escolha|escolher)\b/i.test(sentence))
  const outcome = outcomes.find(([fits]) => fits.test(task))?.[1]
  const [, news] = /\b(?:informe|diga|avise|explique)\b[^.]*? que ([^.]+)/i.exec(task) ?? []
  const opening =
    outcome ??
    (request
      ? records && 'Encontrei estas opções:'
      : news
        ? `${news[0]!.toUpperCase()}${news.slice(1)}.`
        : 'Aqui está:')
  return [opening, records, request && question(request, task)].filter(Boolean).join('\n\n')
}

/** What a request asks the customer for; an example in it is handed on. */
const questions: [asks: RegExp, text: (example?: string) => string][] = [
  [/número/i, () => 'Digite o número da opção desejada.'],
  [/\b(dia|data)\b/i, (example = 'DD/MM/AAAA') => `Para que dia? Digite a data assim: ${example}.`],
  [/\b(horário|hora)\b/i, (example = '09:00') => `Qual horário fica melhor para você? Por exemplo: ${example}.`],
  [/nome/i, () => 'Qual é o seu nome?'],
  [/e-?mail/i, () => 'Qual é o seu e-mail?'],
]

function question(request: string, task: string): string {
  const examples = request.match(/\d\d\/\d\d\/\d{4}|\d\d:\d\d/g) ?? []
  const [, ask] = questions.find(([asks]) => asks.test(request)) ?? []
  const [, detail = 'o dado que falta'] = /"([^"]+)"/.exec(task) ?? []
  return ask?.(examples.join(', ') || undefined) ?? `Para concluir, pode me informar, por favor: *${detail}*?`
}
