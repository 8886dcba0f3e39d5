import { withCountry } from '../../../../shared/phone-numbers.ts'
import { settings } from '../../../state.ts'
import { contactsIn, isSheet } from '../../media/index.ts'
import type { Turn } from '../../turn.ts'
import { FileTooLarge } from '../../util/index.ts'
import { addCampanha, showCampaigns } from '../store.ts'
import type { CampaignDraft, Etapa, RegistrationOutcome, RegistrationStep } from './draft.ts'
import { fileNameIn, keepFile } from './file.ts'
import { readStart } from './start-time.ts'
import { carefulModel, startFaults, summary, texts } from './texts.ts'

export const goesTo = (etapa: Etapa, draft: CampaignDraft, says: string): RegistrationOutcome => ({
  next: { etapa, draft },
  says,
})

const ends = (says: string): RegistrationOutcome => ({ next: 'end', says })

type Lead = (draft: CampaignDraft, turn: Turn) => RegistrationOutcome | Promise<RegistrationOutcome>

/** A step with a few answers, each of which leads somewhere; after any other the question stands. */
function choice(leads: [answers: string[], lead: Lead][], otherwise: string): RegistrationStep {
  return async (turn, progress) => {
    const [, lead] = leads.find(([answers]) => answers.includes(turn.text.trim())) ?? []
    return lead ? lead(progress.draft, turn) : { next: progress, says: otherwise }
  }
}

export const password: RegistrationStep = async ({ instanceId, text }, { draft }) => {
  const wanted = settings.get(instanceId)!.SENHA_DISPARO_IA?.trim().toLowerCase()
  const isRight = Boolean(wanted) && text.trim() === wanted
  return isRight ? goesTo('arquivo-resposta', draft, texts.hasFile) : ends(texts.wrongPassword)
}

export const hasFile = choice(
  [
    [['sim'], draft => goesTo('arquivo', draft, texts.file)],
    [['não', 'nao'], draft => goesTo('texto', draft, texts.text)],
  ],
  texts.hasFileAgain,
)

export const file: RegistrationStep = async ({ instanceId, heard }, progress) => {
  const msg = heard.map(({ msg }) => msg).find(fileNameIn)
  if (!msg) return { next: progress, says: texts.fileAgain }
  try {
    const kept = await keepFile(instanceId, msg, fileNameIn(msg)!)
    return goesTo('texto', { ...progress.draft, ...kept }, texts.fileReceived(kept.nomeMidia))
  } catch (error) {
    console.error('❌ O arquivo da campanha não pôde ser guardado:', error)
    return { next: progress, says: error instanceof FileTooLarge ? texts.fileTooLarge : texts.fileFailed }
  }
}

export const text: RegistrationStep = async ({ typedText }, { draft }) =>
  goesTo('opcao-texto', { ...draft, mensagem: typedText }, texts.textOption)

export const textOption = choice(
  [
    [['1'], draft => goesTo('contatos', { ...draft, tipo: 'texto-fixo' }, texts.contacts)],
    [['2'], draft => goesTo('contatos', { ...draft, tipo: 'ia' }, texts.contacts)],
  ],
  texts.oneOrTwo,
)

/** The numbers that the owner has sent, typed or in a sheet; or what he is told where there are none. */
export async function numbersIn({ heard, typedText }: Turn): Promise<string[] | string> {
  const sheet = heard.map(({ msg }) => msg).find(isSheet)
  try {
    const written = sheet ? await contactsIn(sheet) : typedText.split('\n')
    const numbers = written.flatMap(line => withCountry(line) ?? [])
    if (numbers.length > 0) return numbers
    if (sheet) return texts.noContactsInSheet
    return typedText.trim() ? texts.noContacts : texts.contactsAgain
  } catch (error) {
    console.error('❌ A planilha de contatos não pôde ser lida:', error)
    return texts.sheetFailed
  }
}

export const startTime: RegistrationStep = async ({ typedText }, progress) => {
  const start = readStart(typedText, new Date())
  if ('fault' in start) return { next: progress, says: startFaults[start.fault] }
  return goesTo('opcao-intervalo', { ...progress.draft, ...start }, texts.pace)
}

const summarizes = (draft: CampaignDraft) => goesTo('responsabilidade', draft, summary(draft))

export const pace = choice(
  [
    [['1'], draft => goesTo('intervalo', draft, texts.interval)],
    [
      ['2'],
      async (draft, turn) => {
        await turn.say(carefulModel, { evenIfTakenOver: true })
        return summarizes({ ...draft, modoConservador: true, intervaloMensagens: { min: 30, max: 240 } })
      },
    ],
  ],
  texts.oneOrTwo,
)

/** The whole number with which a text begins, from 1 on. */
function countIn(text: string): number | undefined {
  const count = Number.parseInt(text, 10)
  return Number.isSafeInteger(count) && count > 0 ? count : undefined
}

export const interval: RegistrationStep = async ({ text }, progress) => {
  const intervaloMensagens = countIn(text)
  if (!intervaloMensagens) return { next: progress, says: texts.intervalAgain }
  return goesTo('pausa', { ...progress.draft, intervaloMensagens }, texts.pause)
}

export const pause: RegistrationStep = async ({ text }, progress) => {
  const pausaAposMensagens = countIn(text)
  if (!pausaAposMensagens) return { next: progress, says: texts.pauseAgain }
  return summarizes({ ...progress.draft, pausaAposMensagens })
}

export const responsibility = choice(
  [
    [['1'], draft => goesTo('confirmacao', draft, texts.risks)],
    [['2'], () => ends(texts.cancelled)],
  ],
  texts.confirmAgain,
)

export const confirmation = choice(
  [
    [['sim'], (draft, { instanceId }) => ends(save(instanceId, draft))],
    [['não', 'nao'], () => ends(texts.cancelled)],
  ],
  texts.yesOrNo,
)

/** Gives what the owner is told. */
function save(instanceId: string, { tamanho: _size, ...campaign }: CampaignDraft): string {
  const id = Date.now()
  if (!addCampanha(instanceId, { id, ...campaign })) return texts.notSaved
  console.log(`📣 [CAMPANHA] ${id} foi cadastrada pelo WhatsApp`)
  showCampaigns(instanceId)
  return settings.get(instanceId)!.DISPARO_INTELIGENTE_ATIVO ? texts.saved : texts.savedButOff
}
