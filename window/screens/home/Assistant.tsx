import { Button, Input, Slider, Text } from '@mantine/core'
import {
  type ChatEngine,
  changeSettings,
  currentSettings,
  engineOptions,
  isChatEngine,
  openDialog,
  useSetting,
} from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { describeModel, Segments } from '../../ui/fields/index.ts'
import classes from './Home.module.css'
import { Voice } from './Voice.tsx'

/** Who answers the customers, and with which voice. */
export function Assistant() {
  const translate = useTranslate()
  const engine = useSetting('AI_SELECTED')
  return (
    <section className={classes.assistant}>
      <div className={classes.engine}>
        <Segments
          label={translate('inicioT.modeloDeIA')}
          value={engine}
          options={engineOptions}
          onChoose={chooseEngine}
        />
        {isChatEngine(engine) && <EngineSettings engine={engine} />}
        {engine === 'GROK' && <TokenLimit />}
      </div>
      {isChatEngine(engine) && <Voice engine={engine} />}
    </section>
  )
}

function chooseEngine(name: string): void {
  changeSettings({ AI_SELECTED: name as ChatEngine })
  const { RESPONDER_AUDIO_POR_VOZ, OPENAI_KEY } = currentSettings()
  // Grok has no voice of its own.
  if (name === 'GROK' && RESPONDER_AUDIO_POR_VOZ === 'habilitada' && !OPENAI_KEY) openDialog('voice-without-openai')
}

const modelSettings = { GPT: 'OPENAI_AI_MODEL', GEMINI: 'GEMINI_MODEL', GROK: 'GROK_MODEL' } as const

function EngineSettings({ engine }: { engine: ChatEngine }) {
  const translate = useTranslate()
  const model = useSetting(modelSettings[engine])
  return (
    <div className={classes.settings}>
      <Button variant="default" onClick={() => openDialog(engine)}>
        {translate('inicioT.configuracoesDeIA')}
      </Button>
      <Text size="sm" c="dark.1">
        {describeModel(model)}
      </Text>
    </div>
  )
}

function TokenLimit() {
  const translate = useTranslate()
  const limit = useSetting('GROK_TOKENS')
  const label = translate('inicioT.limteDeTokens')
  return (
    <div className={classes.tokens}>
      <Slider
        thumbLabel={label}
        label={null}
        min={10}
        max={1000}
        value={Number(limit)}
        onChange={value => changeSettings({ GROK_TOKENS: String(value) })}
      />
      <Text size="sm" mt="xs">
        <strong>
          {label}: {limit}
        </strong>
      </Text>
      <Input.Description>{translate('engines.tokenHelp')}</Input.Description>
    </div>
  )
}
