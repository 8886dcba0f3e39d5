import { useEffect, useState } from 'react'
import { useDashboard, useSetting, useSettings } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'
import { Choice } from '../ui/fields/index.ts'
import {
  chooseVoiceStyle,
  completeVoiceStyle,
  speaksWithoutStyle,
  styleOf,
  type VoiceStyleId,
  voiceStyles,
} from './styles.ts'

/** How the assistant speaks its voice answers. */
export function VoiceStyleChoice() {
  const translate = useTranslate()
  const options = voiceStyles.map(id => ({ value: id, label: translate(`voicesT.${id}`) }))
  const style = useStyle(options)
  useUsualStyle()
  return (
    <Choice
      label={translate('inicioT.estiloDeVoz')}
      options={options}
      value={style ?? ''}
      onChoose={id => chooseVoiceStyle(id as VoiceStyleId)}
    />
  )
}

/** The stored style. One that was chosen in another language is known by what it tells the speech service. */
function useStyle(options: { value: VoiceStyleId; label: string }[]): VoiceStyleId | undefined {
  const name = useSetting('NOME_INSTRUCAO')
  const instructions = useSetting('INSTRUCOES_DE_VOZ')
  const named = options.find(({ label }) => label === name)?.value
  const isForeign = !named && instructions !== ''
  const [found, setFound] = useState<VoiceStyleId>()
  useEffect(() => {
    if (isForeign) void styleOf(instructions).then(setFound)
  }, [isForeign, instructions])
  return isForeign ? found : named
}

/** An account needs a style once it speaks; filled in earlier, it would leave unsaved edits that nobody made. */
function useUsualStyle(): void {
  const selected = useDashboard(state => state.selectedInstance)
  const isMissing = useSettings(speaksWithoutStyle)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the next account may lack a style too
  useEffect(() => {
    if (isMissing) void completeVoiceStyle()
  }, [isMissing, selected])
}
