import { forbidsAnother } from '../../../../shared/limits.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { now } from '../../../clock.ts'
import { LatestMap } from '../../../latest-map.ts'
import { spokenLanguage } from '../../util/index.ts'
import { spanInWords } from '../rules/dates.ts'
import { pauseLength } from '../rules/limits.ts'
import type { Visit } from '../visit.ts'

/** The end of each customer's pause, by the chat's id alone: it holds with all of the owner's accounts. */
const chatIdAgendamentos = new LatestMap<string, number>()

const hasPauses = ({ AGENDAMENTOS_SIMULTANEOS }: InstanceSettings): boolean => forbidsAnother(AGENDAMENTOS_SIMULTANEOS)

export function startsPause(chatId: string, settings: InstanceSettings): void {
  if (hasPauses(settings)) chatIdAgendamentos.set(chatId, now() + pauseLength(settings.PAUSA_ENTRE_AGENDAMENTOS))
}

/** A customer who has cancelled an appointment may book another one at once. */
export const endsPause = (chatId: string): boolean => chatIdAgendamentos.delete(chatId)

export const isInPause = (chatId: string, settings: InstanceSettings): boolean =>
  hasPauses(settings) && now() <= (chatIdAgendamentos.get(chatId) ?? 0)

export const pauseInWords = ({ settings, turn }: Visit): string =>
  spanInWords(pauseLength(settings.PAUSA_ENTRE_AGENDAMENTOS), spokenLanguage(turn.instanceId))
