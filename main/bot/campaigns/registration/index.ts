import { REGISTRATION_WORD } from '../../../../shared/campaigns.ts'
import { dialogue } from '../../dialogue/index.ts'
import type { Stage } from '../../turn.ts'
import { newDraft, type Registration } from './draft.ts'
import { isBarred } from './password.ts'
import * as steps from './steps.ts'
import { textsOf } from './texts/index.ts'

const conversation = dialogue<Registration>({
  steps: {
    senha: steps.password,
    'arquivo-resposta': steps.hasFile,
    arquivo: steps.file,
    texto: steps.text,
    'opcao-texto': steps.textOption,
    contatos: steps.contacts,
    'data-hora': steps.startTime,
    'opcao-intervalo': steps.pace,
    intervalo: steps.interval,
    pausa: steps.pause,
    responsabilidade: steps.responsibility,
    confirmacao: steps.confirmation,
  },
  awaits: { senha: 'password', arquivo: 'file', contatos: 'file' },
  leaveWord: 'cancelar',
  farewell: ({ instanceId }) => textsOf(instanceId).cancelled,
  failed: ({ instanceId }) => textsOf(instanceId).tryAgain,
})

/** Registers a campaign for somebody who knows the password. The word opens the dialogue anew also in its middle. */
export const registration: Stage = turn => {
  if (turn.text.trim() !== REGISTRATION_WORD || isBarred(turn)) return false
  const { instanceId } = turn
  const next = { etapa: 'senha' as const, draft: newDraft(instanceId) }
  return conversation.begins(turn, { next, says: textsOf(instanceId).password }).then(() => true)
}
