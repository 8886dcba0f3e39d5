import { useTranslate } from '../../i18n/index.ts'
import { ModelChoice } from '../../ui/fields/index.ts'
import { WebLink } from '../../ui/WebLink.tsx'
import { EngineDialog } from './EngineDialog.tsx'
import { InstructionsField, KeyField } from './fields.tsx'

const KEY_PAGE = 'https://aistudio.google.com/apikey'

export function GeminiDialog() {
  const translate = useTranslate()
  return (
    <EngineDialog engine="GEMINI" title={`💡 ${translate('geminiSettingsDialog.titulo')}`} texts="geminiSettingsDialog">
      {(copy, change) => (
        <>
          <KeyField
            label={translate('geminiSettingsDialog.geminiKey')}
            placeholder={translate('geminiSettingsDialog.plGeminiKey')}
            description={
              <>
                {translate('geminiSettingsDialog.gereUmaEm')} <WebLink address={KEY_PAGE} />{' '}
                <em>({translate('geminiSettingsDialog.aviso')})</em>
              </>
            }
            value={copy.GEMINI_KEY}
            onChange={GEMINI_KEY => change({ GEMINI_KEY })}
          />
          <ModelChoice
            engine="GEMINI"
            label={translate('engines.geminiModel')}
            value={copy.GEMINI_MODEL}
            onChoose={GEMINI_MODEL => change({ GEMINI_MODEL })}
          />
          <InstructionsField
            label={translate('geminiSettingsDialog.promptDoGemini')}
            value={copy.GEMINI_PROMPT}
            onChange={GEMINI_PROMPT => change({ GEMINI_PROMPT })}
          />
        </>
      )}
    </EngineDialog>
  )
}
