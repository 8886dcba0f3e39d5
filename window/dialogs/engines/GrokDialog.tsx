import { useTranslate } from '../../i18n/index.ts'
import { ModelChoice } from '../../ui/fields/index.ts'
import { WebLink } from '../../ui/WebLink.tsx'
import { EngineDialog } from './EngineDialog.tsx'
import { InstructionsField, KeyField } from './fields.tsx'

const KEY_PAGE = 'https://console.x.ai'

export function GrokDialog() {
  const translate = useTranslate()
  return (
    <EngineDialog engine="GROK" title={`💡 ${translate('grokSettingsDialog.titulo')}`} texts="grokSettingsDialog">
      {(copy, change) => (
        <>
          <KeyField
            label={translate('grokSettingsDialog.grokKey')}
            placeholder={translate('grokSettingsDialog.plGrokKey')}
            description={
              <>
                {translate('grokSettingsDialog.gereUmaEm')} <WebLink address={KEY_PAGE} />
              </>
            }
            value={copy.GROK_API_KEY}
            onChange={GROK_API_KEY => change({ GROK_API_KEY })}
          />
          <InstructionsField
            label={translate('grokSettingsDialog.promptDaGrok')}
            value={copy.GROK_PROMPT}
            onChange={GROK_PROMPT => change({ GROK_PROMPT })}
          />
          <ModelChoice
            engine="GROK"
            label={translate('grokSettingsDialog.modeloGrok')}
            value={copy.GROK_MODEL}
            onChoose={GROK_MODEL => change({ GROK_MODEL })}
          />
        </>
      )}
    </EngineDialog>
  )
}
