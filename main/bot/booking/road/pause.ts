import { forbidsAnother } from '../../../../shared/limits.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { now } from '../../../clock.ts'
import { IdMap } from '../../chat/index.ts'
import { spokenLanguage } from '../../util/index.ts'
import type { Visit } from '../calendar.ts'
import { spanInWords } from '../rules/dates.ts'
import { pauseLength } from '../rules/limits.ts'

/** When each customer may book again, whichever account has booked. */
const chatIdAgendamentos = new IdMap<{ dataFim: Date }>()

const hasPauses = ({ AGENDAMENTOS_SIMULTANEOS }: InstanceSettings): boolean => forbidsAnother(AGENDAMENTOS_SIMULTANEOS)

export function startsPause(chatId: string, settings: InstanceSettings): void {
  if (!hasPauses(settings)) return
  chatIdAgendamentos.set(chatId, { dataFim: new Date(now() + pauseLength(settings.PAUSA_ENTRE_AGENDAMENTOS)) })
}

/** Whoever gives an appointment up may have another one. */
export const endsPause = (chatId: string): boolean => chatIdAgendamentos.delete(chatId)

export const isInPause = (chatId: string, settings: InstanceSettings): boolean =>
  hasPauses(settings) && now() <= Number(chatIdAgendamentos.get(chatId)?.dataFim ?? 0)

/** The pause as customers hear of it. */
export const pauseInWords = ({ settings, turn }: Visit): string =>
  spanInWords(pauseLength(settings.PAUSA_ENTRE_AGENDAMENTOS), spokenLanguage(turn.instanceId))
