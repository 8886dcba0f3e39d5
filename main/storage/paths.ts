import { join } from 'node:path'
import { FIRST_INSTANCE, isInstanceName } from '../../shared/instances.ts'

/** Every account has a folder of this name in the home folder; all but "default" add "-" and their id. */
export const INSTANCE_FOLDER = 'pexa-gpt-auth'

export function homeFolder(): string {
  const folder = process.env.HOME || process.env.USERPROFILE
  if (!folder) throw new Error('A pasta do usuário não foi encontrada: defina HOME ou USERPROFILE.')
  return folder
}

/** The folder of what belongs to the application and to no account. */
export const applicationFolderPath = (): string => join(homeFolder(), '.pexaro')

/** The account's folder, which also holds its WhatsApp session. */
export function getAuthDir(instanceId: string): string {
  if (!isInstanceName(instanceId)) throw new Error(`Nome de instância inválido: ${JSON.stringify(instanceId)}`)
  return join(homeFolder(), instanceId === FIRST_INSTANCE ? INSTANCE_FOLDER : `${INSTANCE_FOLDER}-${instanceId}`)
}

/** Whether a name can only mean a file directly inside a folder, whatever the system. */
export const isPlainFileName = (name: string): boolean => !/^$|^\.{1,2}$|^[a-z]:|[/\\\0]/i.test(name)

const entry =
  (name: string) =>
  (instanceId: string): string =>
    join(getAuthDir(instanceId), name)

export const getSettingsFilePath = entry('settings.json')
export const getFollowUpFilePath = entry('followUp.json')
export const getAvaliacoesFilePath = entry('avaliacoes.json')
export const getAgendamentoFilePath = entry('agendamento.json')
export const getCampanhasFilePath = entry('campanhas.json')
/** There once the account has been connected to WhatsApp, until it logs out. */
export const getCredentialsFilePath = entry('creds.json')

/** What the next process has to know of the account's chats. */
export const CHATS_FOLDER = 'chats'
export const getChatsFolder = entry(CHATS_FOLDER)

const SPEECH = 'resposta-audio-'

/** A spoken answer, whichever account gives it, lies with the first one until it is sent. */
export const getSpeechFilePath = (name: string): string => join(getAuthDir(FIRST_INSTANCE), `${SPEECH}${name}.mp3`)
export const isSpeechFile = (name: string): boolean => name.startsWith(SPEECH)

const folder =
  (name: string) =>
  (instanceId = FIRST_INSTANCE): string =>
    join(getAuthDir(instanceId), name)

export const getArquivosDir = folder('arquivos')
export const getArquivosFollowUpDir = folder('arquivos-followUp')
export const getArquivosDisparoInteligenteDir = folder('arquivos-campanha')
