import { spokenLanguage } from './languages.ts'

/** It is made with the first message, since the world's time zones take 10 MB. */
let saoPaulo: Intl.DateTimeFormat | undefined

/** The time in São Paulo: "26/12/2026, 07:36:29". */
export function saoPauloTime(moment = Date.now()): string {
  saoPaulo ??= new Intl.DateTimeFormat('pt-BR', {
    dateStyle: 'short',
    timeStyle: 'medium',
    timeZone: 'America/Sao_Paulo',
  })
  return saoPaulo.format(moment)
}

/** A customer's words as the models get them: with the customer's name, when it is known, and the time. */
export function formatMessageForAI(message: { currentMessage: string; chatName?: string | null }): string {
  const { currentMessage, chatName } = message
  const sender = chatName ? `Nome do contato: ${chatName}\n` : ''
  return `${sender}Mensagem recebida em ${saoPauloTime()}: ${currentMessage}`
}

/** Words from outside for a model that answers: to it, brackets and straight quotation marks are set by the shop. */
export const withoutMarks = (words: string): string =>
  words.replaceAll('[', '(').replaceAll(']', ')').replaceAll('"', '”')

export const inOneLine = (words: string): string => withoutMarks(words).replace(/\s+/g, ' ').trim()

/** A key without the blanks, quotation marks and invisible signs that were pasted along with it. */
export const bareKey = (key: string): string => key.replace(/[^!-~]|["']/g, '')

/** The label in a bracket, with the address behind it, if there is one. No letter is looked at twice. */
const bracket = /\[([^\]]+)(?:\]\((https?:\/\/(?:[^\s)\]]|\](?!\())+)\))?/g

/** WhatsApp shows no markdown links: "[Site](https://…)" becomes "Site: https://…". */
export const convertMarkdownLinks = (text: string): string =>
  text.replace(bracket, (found, label, address) => (address ? `${label}: ${address}` : found))

/**
 * A model's answer in the marks that WhatsApp knows: one asterisk in place of two makes letters bold, and headings have
 * none. Three asterisks are no mark, but stand in Pix codes.
 */
export const forWhatsApp = (answer: string): string =>
  convertMarkdownLinks(answer)
    .replace(/^#{1,6} +/gm, '')
    .replace(/(?<!\*)\*\*((?:[^*\n]|\*{3})+)\*\*(?!\*)/g, '*$1*')

/** A day such as "2026-03-05" as an account's people read it. English ones name the month. */
export function dayAsRead(instanceId: string, day: string): string {
  if (spokenLanguage(instanceId) !== 'en') return day.split('-').reverse().join('/')
  return new Intl.DateTimeFormat('en', { dateStyle: 'medium', timeZone: 'UTC' }).format(Date.parse(day))
}

/** The computer's time as "DD/MM/YYYY HH:mm:ss". */
export const getCurrentFormattedDate = (now = new Date()): string => now.toLocaleString('pt-BR').replace(',', '')

/** Reads what `getCurrentFormattedDate` has written; an invalid date when it is something else. */
export function convertToISODate(text: string): Date {
  const [, day, month, year, hours, minutes, seconds] = /^(\d+)\/(\d+)\/(\d+) (\d+):(\d+):(\d+)$/.exec(text) ?? []
  return new Date(Number(year), Number(month) - 1, Number(day), Number(hours), Number(minutes), Number(seconds))
}
