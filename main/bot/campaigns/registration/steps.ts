import { withCountry } from '../../../../shared/phone-numbers.ts'
import { telephonesTyped } from '../../../../shared/telephones.ts'
import { phoneOf } from '../../../whatsapp/status.ts'
import type { Heard } from '../../chat/index.ts'
import type { Reader } from '../../dialogue/index.ts'
import { contactsIn, isSheet } from '../../media/index.ts'
import type { Turn } from '../../turn.ts'
import { FileTooLarge } from '../../util/index.ts'
import { entryIn, yesOrNoIn } from '../../words/index.ts'
import type { CampaignDraft, Etapa, Registration, RegistrationOutcome, RegistrationStep } from './draft.ts'
import { fileNameIn, keepFile } from './file.ts'
import { faultOf } from './password.ts'
import { save } from './save.ts'
import { readStart } from './start-time.ts'
import { carefulMode, summaryOf, type Texts, textsOf } from './texts/index.ts'

export const goesTo = (etapa: Etapa, draft: CampaignDraft, says: string): RegistrationOutcome => ({
  next: { etapa, draft },
  says,
})

const ends = (says: string): RegistrationOutcome => ({ next: 'end', says })

type Lead = (draft: CampaignDraft, texts: Texts, turn: Turn) => RegistrationOutcome | Promise<RegistrationOutcome>

/** The first or the second entry of a list, if somebody says just that. */
const optionIn = (words: string): string | undefined => [1, 2].find(option => option === entryIn(words))?.toString()

/** A question with two numbered answers, each of which leads somewhere. */
const choice = (tells: string, leads: [Lead, Lead]): RegistrationStep => ({
  expects: { tells, plain: optionIn, form: 'o número da opção' },
  again: async ({ instanceId }) => textsOf(instanceId).oneOrTwo,
  async takes({ value }, turn, progress) {
    const texts = textsOf(turn.instanceId)
    const lead = leads[Number(optionIn(value)) - 1]
    return lead ? lead(progress.draft, texts, turn) : { next: progress, says: texts.oneOrTwo }
  },
})

/** A question that is answered with yes or no; `plain` recognises other words for them. */
const decision = (
  tells: string,
  again: 'hasFileAgain' | 'confirmAgain' | 'yesOrNo',
  [yes, no]: [Lead, Lead],
  plain?: (words: string) => string | undefined,
): RegistrationStep => ({
  expects: { tells, plain, form: 'SIM ou NÃO' },
  again: async ({ instanceId }) => textsOf(instanceId)[again],
  async takes({ is, value }, turn, progress) {
    const texts = textsOf(turn.instanceId)
    const answer = is === 'value' ? yesOrNoIn(value) : is
    if (answer === 'yes') return yes(progress.draft, texts, turn)
    return answer === 'no' ? no(progress.draft, texts, turn) : { next: progress, says: texts[again] }
  },
})

/** Leads whoever knows the password into the registration; everybody else may try again. */
export function enters(turn: Turn, draft: CampaignDraft, typed: string): RegistrationOutcome {
  const fault = faultOf(typed, turn)
  return fault ? goesTo('senha', draft, fault) : goesTo('arquivo-resposta', draft, textsOf(turn.instanceId).hasFile)
}

export const password: RegistrationStep = async (turn, { draft }) => enters(turn, draft, turn.typedText)

const asksForText: Lead = (draft, texts) => goesTo('texto', draft, texts.text)

export const hasFile = decision('se a campanha terá um arquivo', 'hasFileAgain', [
  (draft, texts) => goesTo('arquivo', draft, texts.file),
  asksForText,
])

/** Whether a message brings something that a campaign can send; a voice note says something. */
export const holdsFile = ({ msg, isVoiceNote }: Heard): boolean => !isVoiceNote && fileNameIn(msg) !== undefined

export const file: Reader<Registration> = async (turn, progress) => {
  const { instanceId, heard, typedText } = turn
  const texts = textsOf(instanceId)
  const msg = heard.map(({ msg }) => msg).find(fileNameIn)
  if (!msg && yesOrNoIn(typedText) === 'no') return asksForText(progress.draft, texts, turn)
  if (!msg) return { next: progress, says: texts.fileAgain }
  try {
    const kept = await keepFile(instanceId, msg, fileNameIn(msg)!)
    return goesTo('texto', { ...progress.draft, ...kept }, texts.fileReceived(kept.nomeMidia))
  } catch (error) {
    console.error('❌ O arquivo da campanha não pôde ser guardado:', error)
    return { next: progress, says: error instanceof FileTooLarge ? texts.fileTooLarge : texts.fileFailed }
  }
}

export const text: RegistrationStep = async ({ instanceId, typedText }, { draft }) =>
  goesTo('opcao-texto', { ...draft, mensagem: typedText }, textsOf(instanceId).textOption)

export const textOption = choice('como o texto deve ser enviado', [
  (draft, texts) => goesTo('contatos', { ...draft, tipo: 'texto-fixo' }, texts.contacts),
  (draft, texts) => goesTo('contatos', { ...draft, tipo: 'ia' }, texts.contacts),
])

/** The numbers that the owner has sent, typed or in a sheet; or what he is told where there are none. */
export async function numbersIn({ instanceId, heard, typedText }: Turn): Promise<string[] | string> {
  const texts = textsOf(instanceId)
  const sheet = heard.map(({ msg }) => msg).find(isSheet)
  try {
    const written = sheet ? await contactsIn(sheet) : telephonesTyped(typedText).telephones
    const numbers = written.flatMap(number => withCountry(number, phoneOf(instanceId)) ?? [])
    if (numbers.length > 0) return numbers
    if (sheet) return texts.noContactsInSheet
    return typedText.trim() ? texts.noContacts : texts.contactsAgain
  } catch (error) {
    console.error('❌ A planilha de contatos não pôde ser lida:', error)
    return texts.sheetFailed
  }
}

const now = (): string => new Date().toLocaleString('pt-BR', { dateStyle: 'full', timeStyle: 'short' })

export const startTime: RegistrationStep = {
  expects: {
    tells: () => `quando o envio deve começar (agora é ${now()}; para começar já, daqui a dois minutos)`,
    plain: words => (/^[\d/]+\s+\d\d:\d\d$/.test(words) ? words : undefined),
    form: 'a data e a hora, no formato DD/MM/AAAA HH:mm',
  },
  again: async ({ instanceId }) => textsOf(instanceId).startFaults.format,
  async takes({ value }, { instanceId }, progress) {
    const texts = textsOf(instanceId)
    const start = readStart(value, new Date())
    if ('fault' in start) return { next: progress, says: texts.startFaults[start.fault] }
    return goesTo('opcao-intervalo', { ...progress.draft, ...start }, texts.pace)
  },
}

const summarizes = (draft: CampaignDraft, texts: Texts) => goesTo('responsabilidade', draft, summaryOf(draft, texts))

export const pace = choice('como deve ser o ritmo do envio', [
  (draft, texts) => goesTo('intervalo', draft, texts.interval),
  async (draft, texts, turn) => {
    await turn.say(carefulMode(texts), { evenIfTakenOver: true })
    return summarizes({ ...draft, modoConservador: true, intervaloMensagens: { min: 30, max: 240 } }, texts)
  },
])

/** A question for a whole number from 1 on, which may come with its unit: "45s". */
const count = (
  tells: string,
  unit: RegExp,
  again: 'intervalAgain' | 'pauseAgain',
  lead: (draft: CampaignDraft, count: number, texts: Texts) => RegistrationOutcome,
): RegistrationStep => ({
  expects: { tells, plain: words => countIn(words, unit), form: 'essa quantidade, em algarismos' },
  again: async ({ instanceId }) => textsOf(instanceId)[again],
  async takes({ value }, { instanceId }, progress) {
    const texts = textsOf(instanceId)
    const number = Number(countIn(value, unit))
    return number > 0 ? lead(progress.draft, number, texts) : { next: progress, says: texts[again] }
  },
})

function countIn(words: string, unit: RegExp): string | undefined {
  const [, digits, rest = ''] = /^[\p{L}\s+]*(\d{1,9})\s*(\p{L}*)\.?$/u.exec(words.trim()) ?? []
  return digits && (!rest || unit.test(rest)) ? digits : undefined
}

export const interval = count(
  'quantos segundos esperar entre as mensagens',
  /^s(e[gc]\w*)?$/i,
  'intervalAgain',
  (draft, intervaloMensagens, texts) => goesTo('pausa', { ...draft, intervaloMensagens }, texts.pause),
)

export const pause = count(
  'depois de quantas mensagens fazer uma pausa',
  /^(mensage(m|ns)|messages?|mensajes?)$/i,
  'pauseAgain',
  (draft, pausaAposMensagens, texts) => summarizes({ ...draft, pausaAposMensagens }, texts),
)

const cancels: Lead = (_draft, texts) => ends(texts.cancelled)

export const responsibility = decision(
  'se a campanha está certa assim',
  'confirmAgain',
  [(draft, texts) => goesTo('confirmacao', draft, texts.risks), cancels],
  words => ({ 1: 'sim', 2: 'não' })[optionIn(words) ?? ''],
)

export const confirmation = decision('se o envio pode ser feito, apesar dos riscos', 'yesOrNo', [
  (draft, texts) => ends(save(draft, texts)),
  cancels,
])
