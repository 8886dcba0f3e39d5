import { Input, Slider } from '@mantine/core'
import { hasTemperature } from '../../../shared/models.ts'
import { useTranslate } from '../../i18n/index.ts'
import { ModelChoice, NumberField } from '../../ui/fields/index.ts'
import { WebLink } from '../../ui/WebLink.tsx'
import { withModel } from './copies.ts'
import { EngineDialog } from './EngineDialog.tsx'
import classes from './engines.module.css'
import { InstructionsField, KeyField } from './fields.tsx'

const KEY_PAGE = 'https://platform.openai.com/api-keys'
const MODELS_PAGE = 'https://platform.openai.com/docs/models'

export function GptDialog() {
  const translate = useTranslate()
  return (
    <EngineDialog engine="GPT" title={translate('gptSettingsDialog.titulo')} texts="gptSettingsDialog">
      {(copy, change) => (
        <>
          <KeyField
            label={translate('gptSettingsDialog.openAIKey')}
            description={
              <>
                {translate('grokSettingsDialog.gereUmaEm')} <WebLink address={KEY_PAGE} />
              </>
            }
            value={copy.OPENAI_KEY}
            onChange={OPENAI_KEY => change({ OPENAI_KEY })}
          />
          <InstructionsField
            label={translate('gptSettingsDialog.instrucoesAssistente')}
            placeholder={translate('gptSettingsDialog.placeholderInstrucoes')}
            value={copy.OPENAI_ASSISTANT_INSTRUCTIONS}
            onChange={OPENAI_ASSISTANT_INSTRUCTIONS => change({ OPENAI_ASSISTANT_INSTRUCTIONS })}
          />
          <div className={classes.pair}>
            <ModelChoice
              engine="GPT"
              label={translate('gptSettingsDialog.modeloIA')}
              description={
                <>
                  {translate('gptSettingsDialog.link')} <WebLink address={MODELS_PAGE} />
                </>
              }
              inputWrapperOrder={['label', 'input', 'description']}
              value={copy.OPENAI_AI_MODEL}
              onChoose={name => change(withModel(name))}
            />
            {hasTemperature(copy.OPENAI_AI_MODEL) && (
              <Temperature
                value={copy.OPENAI_TEMPERATURE}
                onChange={OPENAI_TEMPERATURE => change({ OPENAI_TEMPERATURE })}
              />
            )}
          </div>
          <NumberField
            label={translate('gptSettingsDialog.cacheHistorico')}
            placeholder="10"
            min={1}
            max={2000}
            value={copy.OPENAI_HISTORY_CACHE ?? ''}
            onChange={typed => change({ OPENAI_HISTORY_CACHE: wholeNumber(typed) })}
          />
        </>
      )}
    </EngineDialog>
  )
}

function Temperature({ value, onChange }: { value: number; onChange: (value: number) => void }) {
  const translate = useTranslate()
  const label = translate('gptSettingsDialog.temperatura')
  return (
    <Input.Wrapper label={`${label} (${value})`} labelElement="div">
      <Slider mt={10} thumbLabel={label} label={null} min={0} max={1.3} step={0.1} value={value} onChange={onChange} />
      <div className={classes.ends}>
        <span>{translate('gptSettingsDialog.conservador')}</span>
        <span>{translate('gptSettingsDialog.criativo')}</span>
      </div>
    </Input.Wrapper>
  )
}

/** An emptied field stores no number, and the dialog shows the usual one when it opens next. */
function wholeNumber(typed: string): number | undefined {
  const number = Number.parseInt(typed, 10)
  return Number.isNaN(number) ? undefined : number
}
