import { useEffect } from 'react'
import { useDashboard, useSetting, useSettings } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'
import { Choice } from '../ui/fields/index.ts'
import { chooseVoiceStyle, completeVoiceStyle, speaksWithoutStyle, type VoiceStyleId, voiceStyles } from './styles.ts'

/** How the assistant speaks its voice answers. */
export function VoiceStyleChoice() {
  const translate = useTranslate()
  const name = useSetting('NOME_INSTRUCAO')
  const options = voiceStyles.map(id => ({ value: id, label: translate(`voicesT.${id}`) }))
  useUsualStyle()
  return (
    <Choice
      label={translate('inicioT.estiloDeVoz')}
      options={options}
      value={options.find(({ label }) => label === name)?.value ?? ''}
      onChoose={id => chooseVoiceStyle(id as VoiceStyleId)}
    />
  )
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
