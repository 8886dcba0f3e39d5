import { telephoneOf } from '../../../../shared/telephones.ts'
import { optionForm } from '../../dialogue/index.ts'
import { contactsIn, isSheet } from '../../media/index.ts'
import { accountsOf } from '../../numbers/index.ts'
import type { Turn } from '../../turn.ts'
import type { CampaignDraft } from './draft.ts'
import { fileNameIn, keepFile } from './file.ts'
import { countWrongPassword, holdsPassword } from './password.ts'
import { byNumber, byYesOrNo, choice, count, ends, goesTo, type Lead, type RegistrationStep } from './questions.ts'
import { save } from './save.ts'
import { readStart } from './start-time.ts'
import { carefulMode, summaryOf, type Texts, textsOf } from './texts/index.ts'

export const password: RegistrationStep = async (turn, { draft }) => {
  const texts = textsOf(turn.instanceId)
  if (holdsPassword(turn)) return goesTo('arquivo-resposta', draft, texts.hasFile)
  countWrongPassword(turn)
  return ends(texts.wrongPassword)
}

export const hasFile = choice('SIM, se a campanha terá um arquivo, ou NÃO, se só terá texto', byYesOrNo, 'yesOrNo', [
  (draft, texts) => goesTo('arquivo', draft, texts.file),
  (draft, texts) => goesTo('texto', draft, texts.text),
])

export const file: RegistrationStep = async ({ instanceId, heard }, progress) => {
  const texts = textsOf(instanceId)
  const msg = heard.map(({ msg }) => msg).find(fileNameIn)
  const kept = msg && (await keepFile(instanceId, msg))
  if (!kept) return { next: progress, says: texts.fileAgain }
  return goesTo('texto', { ...progress.draft, ...kept }, texts.fileReceived(kept.nomeMidia))
}

/** A picture is no text: without words the question comes again. */
export const text: RegistrationStep = async ({ instanceId, typedText }, progress) => {
  const texts = textsOf(instanceId)
  if (!typedText.trim()) return { next: progress, says: texts.text }
  return goesTo('opcao-texto', { ...progress.draft, mensagem: typedText }, texts.textOption)
}

export const textOption = choice(optionForm, byNumber, 'oneOrTwo', [
  (draft, texts) => goesTo('contatos', { ...draft, tipo: 'texto-fixo' }, texts.contacts),
  (draft, texts) => goesTo('contatos', { ...draft, tipo: 'ia' }, texts.contacts),
])

export const contacts: RegistrationStep = async (turn, progress) => {
  const { instanceId } = turn
  const texts = textsOf(instanceId)
  const numbers = (await entriesIn(turn)).flatMap(entry => telephoneOf(entry) ?? [])
  if (numbers.length === 0) return { next: progress, says: texts.noContacts }
  await turn.say(texts.checking(numbers.length))
  const numeros = await accountsOf(instanceId, numbers)
  if (numeros.length === 0) return { next: progress, says: texts.noAccounts }
  return goesTo('data-hora', { ...progress.draft, numeros }, texts.contactsFound(numbers.length, numeros.length))
}

/** The telephones of a sheet, or the lines of a text. A sheet that cannot be read holds none. */
async function entriesIn({ heard, typedText }: Turn): Promise<string[]> {
  const sheet = heard.map(({ msg }) => msg).find(isSheet)
  if (!sheet) return typedText.split('\n')
  try {
    return (await contactsIn(sheet)).telephones
  } catch (error) {
    console.error('❌ A planilha de contatos não pôde ser lida:', error)
    return []
  }
}

export const startTime: RegistrationStep = {
  form: 'a data e o horário (DD/MM/AAAA HH:mm), se a mensagem diz quando o envio deve começar',
  // Campaigns begin by this computer's clock.
  timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone,
  plain: words => (/^[\d/]+\s+[\d:]+$/.test(words) ? words : undefined),
  async takes(answer, { instanceId }, progress) {
    const texts = textsOf(instanceId)
    const start = readStart(answer, new Date())
    if ('fault' in start) return { next: progress, says: texts.startFaults[start.fault] }
    return goesTo('opcao-intervalo', { ...progress.draft, ...start }, texts.pace)
  },
}

const summarizes = (draft: CampaignDraft, texts: Texts) => goesTo('responsabilidade', draft, summaryOf(draft, texts))

export const pace = choice(optionForm, byNumber, 'oneOrTwo', [
  (draft, texts) => goesTo('intervalo', draft, texts.interval),
  async (draft, texts, turn) => {
    await turn.say(carefulMode(texts))
    // Nothing waits by this range: careful campaigns rest as `carefulRest` says.
    return summarizes({ ...draft, modoConservador: true, intervaloMensagens: { min: 30, max: 240 } }, texts)
  },
])

export const interval = count('intervalAgain', (draft, intervaloMensagens, texts) =>
  goesTo('pausa', { ...draft, intervaloMensagens }, texts.pause),
)

export const pause = count('pauseAgain', (draft, pausaAposMensagens, texts) =>
  summarizes({ ...draft, pausaAposMensagens }, texts),
)

const cancels: Lead = (_draft, texts) => ends(texts.cancelled)

export const responsibility = choice(
  '1, se ele confirma, ou 2, se ele não quer campanha nenhuma',
  byNumber,
  'confirmAgain',
  [(draft, texts) => goesTo('confirmacao', draft, texts.risks), cancels],
)

export const confirmation = choice(
  'SIM, se ele confirma o envio sem dúvida, NÃO, se ele não quer campanha nenhuma, ou OUTRO, se ele confirma e ainda pergunta algo',
  byYesOrNo,
  'yesOrNo',
  [(draft, texts) => ends(save(draft, texts)), cancels],
)
