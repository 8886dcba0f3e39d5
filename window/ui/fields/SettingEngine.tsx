import { Button, Text } from '@mantine/core'
import { writerFor } from '../../../shared/engines.ts'
import { modelFor } from '../../../shared/models.ts'
import {
  type ChatEngine,
  changeSettings,
  chatEngineOf,
  engineOptions,
  missingIn,
  openDialog,
  useSetting,
  useSettings,
} from '../../dashboard/index.ts'
import { type TextKey, useTranslate } from '../../i18n/index.ts'
import { Choice } from './Choice.tsx'
import classes from './fields.module.css'
import { helpBelow } from './help.ts'
import { ModelChoice } from './ModelChoice.tsx'

const modelLabels = { GPT: 'followUpT.modeloDoGPT', GROK: 'followUpT.modeloDaGROK' } as const

interface Props {
  engine: 'IA_FOLLOW_UP' | 'IA_DISPARO_INTELIGENTE'
  model: 'MODEL_IA_FOLLOW_UP' | 'MODEL_IA_DISPARO_INTELIGENTE'
  label: string
  /** What it means that the engine has no key. */
  withoutKey?: TextKey
}

/** The engine that writes the texts of a feature, and its model. Gemini works with the one that answers chats. */
export function SettingEngine({ engine: setting, model, label, withoutKey }: Props) {
  const translate = useTranslate()
  const engine = useSetting(setting) as ChatEngine
  const chosenModel = useSetting(model)
  const hasNoKey = useSettings(settings => missingIn(settings, engine) === 'key')
  const writer = useSettings(settings => writerFor(settings, engine))
  const hasStandIn = writer !== engine
  // Its key is enough for everything.
  const answering = useSettings(chatEngineOf)

  /** No engine knows another one's models. */
  const choose = (chosen: ChatEngine) =>
    changeSettings(settings => ({
      [setting]: chosen,
      [model]: chosen === 'GEMINI' ? settings[model] : modelFor(chosen, settings[model]),
    }))

  return (
    <>
      <div className={classes.engine}>
        <Choice
          label={label}
          description={hasStandIn && translate('engines.otherWrites', { engine, other: writer })}
          inputWrapperOrder={helpBelow}
          value={engine}
          options={engineOptions}
          onChoose={chosen => choose(chosen as ChatEngine)}
        />
        {engine !== 'GEMINI' && (
          <ModelChoice
            label={translate(modelLabels[engine])}
            engine={engine}
            value={chosenModel}
            onChoose={chosen => changeSettings({ [model]: chosen })}
          />
        )}
      </div>
      {hasNoKey && !hasStandIn && withoutKey && (
        <div className={classes.noKey} role="status">
          <Text size="sm" c="orange.4">
            {translate(withoutKey)}
          </Text>
          <Button onClick={() => openDialog(answering)}>{translate('steps.noKey')}</Button>
        </div>
      )}
    </>
  )
}
