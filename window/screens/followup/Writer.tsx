import { Button, Text } from '@mantine/core'
import { modelFor } from '../../../shared/models.ts'
import {
  type ChatEngine,
  changeSettings,
  chatEngines,
  missingIn,
  openDialog,
  useSetting,
  useSettings,
} from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Choice, ModelChoice, Segments } from '../../ui/fields/index.ts'
import classes from './FollowUp.module.css'

const modelLabels = { GPT: 'followUpT.modeloDoGPT', GROK: 'followUpT.modeloDaGROK' } as const

/** Who words the messages: the owner himself, or a model of his choice. */
export function Writer() {
  const translate = useTranslate()
  const mode = useSetting('MODEL_FOLLOWUP')
  return (
    <section className={`${classes.panel} ${classes.columns}`}>
      <Segments
        label={translate('followUpT.modelo')}
        value={mode}
        options={[
          { value: 'com-ia', label: translate('followUpT.com-ia') },
          { value: 'texto-fixo', label: translate('followUpT.textoFixo') },
        ]}
        onChoose={chosen => changeSettings({ MODEL_FOLLOWUP: chosen as typeof mode })}
      />
      {mode !== 'texto-fixo' && <Engine />}
    </section>
  )
}

function Engine() {
  const translate = useTranslate()
  const engine = useSetting('IA_FOLLOW_UP') as ChatEngine
  const model = useSetting('MODEL_IA_FOLLOW_UP')
  const hasNoKey = useSettings(settings => missingIn(settings, engine) === 'key')
  return (
    <>
      <div className={classes.details}>
        <Choice
          label={translate('followUpT.modeloIA')}
          value={engine}
          options={chatEngines.map(name => ({ value: name, label: name }))}
          onChoose={chosen => chooseEngine(chosen as ChatEngine)}
        />
        {engine !== 'GEMINI' && (
          <ModelChoice
            label={translate(modelLabels[engine])}
            engine={engine}
            value={model}
            onChoose={chosen => changeSettings({ MODEL_IA_FOLLOW_UP: chosen })}
          />
        )}
      </div>
      {hasNoKey && (
        <div className={classes.noKey} role="status">
          <Text c="orange.4">{translate('followUp.noKey', { engine })}</Text>
          <Button onClick={() => openDialog(engine)}>{translate('steps.noKey')}</Button>
        </div>
      )}
    </>
  )
}

/** No engine knows another one's models. Gemini works with the one that answers chats. */
const chooseEngine = (engine: ChatEngine): void =>
  changeSettings(({ MODEL_IA_FOLLOW_UP: model }) => ({
    IA_FOLLOW_UP: engine,
    MODEL_IA_FOLLOW_UP: engine === 'GEMINI' ? model : modelFor(engine, model),
  }))
