import { told } from '../../shared/told.ts'

/** How far a download has come, in bytes. */
export interface Progress {
  received: number
  total: number
  perSecond: number
}

/** What the log says. */
export const lines = {
  checking: '🔄 Checking for an update',
  available: (version: string) => `🔄 Uma nova versão está disponível: ${version}`,
  progress: ({ received, total, perSecond }: Progress) =>
    `Download speed: ${perSecond} - Downloaded ${(100 * received) / total}% (${received}/${total})`,
  downloaded: '✅ The update has been downloaded',
  error: '❌ There was an error in the auto-updater. ',
}

export const notices = {
  available: { title: told.updateFound, message: told.updateComes },
  downloaded: { title: told.updateLoaded, message: told.updateRestarts },
  error: { title: told.updateFailed, message: told.updateLeft },
}

export const failures = {
  status: (address: string, status: number) => `${address} respondeu com o status ${status}`,
  tooLong: (address: string) => `${address} é maior do que deveria`,
  signature: 'A versão oferecida não tem a assinatura esperada',
  system: (system: string) => `A versão oferecida é para outro sistema: ${system}`,
  noRoom: 'Não há espaço suficiente no disco para a nova versão',
  damaged: 'A nova versão chegou incompleta ou alterada',
  notStarted: (version: string) => `A versão ${version} não funcionou e foi retirada`,
}
