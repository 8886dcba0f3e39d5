import { DAY_MS, MINUTE_MS } from '../../../../shared/units.ts'
import { inBackground } from '../../../timing.ts'
import { type ChatAddress, ResumableMap } from '../../chat/index.ts'
import { dialogue } from '../../dialogue/index.ts'
import { accountsOf } from '../../numbers/index.ts'
import { chat } from '../../sending/index.ts'
import type { Stage, Turn } from '../../turn.ts'
import { givesUpIn } from '../../words/index.ts'
import { type CampaignDraft, newDraft, type Registration, type RegistrationOutcome } from './draft.ts'
import { isBarred, typedAtOnce } from './password.ts'
import * as steps from './steps.ts'
import { textsOf } from './texts/index.ts'

/** The end of the process ends the look at the contacts: they are asked for again. */
const estadosCadastroCampanha = new ResumableMap<Registration>('campanha', left =>
  left.etapa === 'verificacao' ? { ...left, etapa: 'contatos' } : left,
)

const assistant = dialogue<Registration>({
  chats: estadosCadastroCampanha,
  steps: {
    senha: steps.password,
    'arquivo-resposta': steps.hasFile,
    arquivo: steps.file,
    texto: steps.text,
    'opcao-texto': steps.textOption,
    async contatos(turn, progress) {
      const { draft } = progress
      const numbers = await steps.numbersIn(turn)
      if (typeof numbers === 'string') return { next: progress, says: numbers }
      // Thousands of numbers take an hour, in which the owner can still begin anew.
      turn.lastly = async () => inBackground('Verificação de contatos', () => checkContacts(turn, draft, numbers))
      return steps.goesTo('verificacao', draft, textsOf(turn.instanceId).checking(numbers.length))
    },
    verificacao: async ({ instanceId }, progress) => ({ next: progress, says: textsOf(instanceId).stillChecking }),
    'data-hora': steps.startTime,
    'opcao-intervalo': steps.pace,
    intervalo: steps.interval,
    pausa: steps.pause,
    responsabilidade: steps.responsibility,
    confirmacao: steps.confirmation,
  },
  async inAnyStage(turn, progress) {
    const { typedText, heard } = turn
    const { etapa } = progress
    // "Esta campanha terá um arquivo?" is often answered with the file.
    if (etapa === 'arquivo-resposta' && heard.some(steps.holdsFile)) return steps.file(turn, progress)
    // A campaign may well end with "Para sair, responda\nSAIR".
    const words = etapa === 'texto' ? typedText.replaceAll('\n', ' ') : typedText
    return givesUpIn(words) ? { next: 'end', says: textsOf(turn.instanceId).cancelled } : undefined
  },
  typedAtOnce,
  farewell: async ({ instanceId }) => textsOf(instanceId).cancelled,
  afterFailure: progress => ({ next: progress, says: textsOf(progress.draft.instanceId).tryAgain }),
  awaits: { senha: 'password', arquivo: 'file', contatos: 'file', verificacao: 'file' },
  // The owner looks for files and lists between the questions; who has no password has come here by mistake.
  patienceMs: ({ etapa }) => (etapa === 'senha' ? 10 * MINUTE_MS : DAY_MS),
  isLeftInSilence: true,
  evenIfTakenOver: true,
})

async function checkContacts(customer: ChatAddress, draft: CampaignDraft, numbers: string[]) {
  const { instanceId, chatId } = customer
  const outcome = await outcomeOf(instanceId, draft, numbers)
  const isStillWanted = estadosCadastroCampanha.get(customer)?.draft === draft
  if (isStillWanted) await assistant.begins(chat(instanceId, chatId), outcome)
}

async function outcomeOf(instanceId: string, draft: CampaignDraft, numbers: string[]): Promise<RegistrationOutcome> {
  const texts = textsOf(instanceId)
  try {
    const numeros = await accountsOf(instanceId, numbers)
    if (numeros.length === 0) return steps.goesTo('contatos', draft, texts.noAccounts)
    return steps.goesTo('data-hora', { ...draft, numeros }, texts.contactsFound(numbers.length, numeros.length))
  } catch (error) {
    console.error('❌ Os contatos da campanha não puderam ser verificados:', error)
    return steps.goesTo('contatos', draft, texts.checkFailed)
  }
}

/** Registers a campaign for the owner, wherever he is: a word opens the dialogue at any time, and a password leads into it. */
export const registration: Stage = turn => {
  const typed = typedAtOnce(turn.typedText, turn)
  return typed !== undefined && assistant.begins(turn, firstQuestion(turn, typed)).then(() => true)
}

function firstQuestion(turn: Turn, typed: string): RegistrationOutcome {
  const draft = newDraft(turn.instanceId)
  if (typed) return steps.enters(turn, draft, typed)
  const texts = textsOf(turn.instanceId)
  return steps.goesTo('senha', draft, isBarred(turn) ? texts.barred : texts.password)
}
