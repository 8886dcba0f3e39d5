import { forbidsAnother, horizons, leadTimes, pauses } from '../../../shared/limits.ts'
import { changeSettings, useSetting } from '../../dashboard/index.ts'
import { type TextKey, useTranslate } from '../../i18n/index.ts'
import { Choice } from '../../ui/fields/index.ts'

interface List {
  label: TextName
  options: TextName[]
  /** What a text stands for, in any language. */
  meaning: (text: string) => unknown
}
type NameIn<Key> = Key extends `agendamentoT.${infer Name}` ? Name : never
type TextName = NameIn<TextKey>

const lists = {
  TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO: {
    label: 'tempoMinAntecedencia',
    options: [
      'naoLimitar',
      '15minutos',
      '30minutos',
      '45minutos',
      '1hora',
      '2horas',
      '3horas',
      '4horas',
      '12horas',
      '24horas',
    ],
    meaning: text => leadTimes.get(text),
  },
  DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO: {
    label: 'distanciaMaximaPermitida',
    options: ['naoLimitar', '1semana', '2semanas', '3semanas', '1mes', '2meses'],
    meaning: text => horizons.get(text),
  },
  AGENDAMENTOS_SIMULTANEOS: {
    label: 'agendamentoSimultaneos',
    options: ['permitir', 'naoPermitir'],
    meaning: forbidsAnother,
  },
  PAUSA_ENTRE_AGENDAMENTOS: {
    label: 'pausaEntreAgendamentos',
    options: [
      'naoLimitar',
      '15minutos',
      '30minutos',
      '45minutos',
      '1hora',
      '2horas',
      '1dia',
      '2dias',
      '3dias',
      '1semana',
    ],
    meaning: text => pauses.get(text),
  },
} satisfies Record<string, List>

/** A limit that is stored as the text that the owner chose. One chosen in another language shows in the present one. */
export function Limit({ setting, description }: { setting: keyof typeof lists; description?: string }) {
  const translate = useTranslate()
  const { label, options, meaning }: List = lists[setting]
  const stored = useSetting(setting)
  const texts = options.map(option => translate(`agendamentoT.${option}`))
  const shown = texts.includes(stored) ? stored : texts.findLast(text => meaning(text) === meaning(stored))
  return (
    <Choice
      label={translate(`agendamentoT.${label}`)}
      description={description}
      value={shown ?? ''}
      options={texts.map(text => ({ value: text, label: text }))}
      onChoose={text => changeSettings({ [setting]: text })}
    />
  )
}
