import { Button, Progress, Text, Title } from '@mantine/core'
import { useState } from 'react'
import {
  changeForm,
  changeSettings,
  endForm,
  engineOptions,
  isChatEngine,
  useForm,
  useSetting,
} from '../../dashboard/index.ts'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import { LongText, ModelChoice, SettingChoice } from '../../ui/fields/index.ts'
import { FileField } from '../../ui/files/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { readFile, train, trainingForm } from './reading.ts'
import classes from './Training.module.css'

const filters = [
  { name: 'training.documents', extensions: ['txt', 'pdf', 'docx', 'xls', 'xlsx'] },
  { name: 'training.pictures', extensions: ['png', 'jpg', 'jpeg'] },
  { name: 'training.recordings', extensions: ['wav'] },
  { name: 'training.allFiles', extensions: ['*'] },
] as const

/** What the assistant learns from a file, which the owner reads and edits before it counts. */
export default function Training() {
  const translate = useTranslate()
  const { file, share } = useForm(trainingForm)
  return (
    <div className={classes.training}>
      <header>
        <Title order={1} size="h2" mb="xs">
          {translate('treinamentoT.titulo')}
        </Title>
        <Text>{translate('treinamentoT.subtitulo')}</Text>
      </header>
      <section className={classes.panel}>
        <Text size="sm">
          {translate('treinamentoT.instrucoes1')}
          {translate('treinamentoT.instrucoes2')}
        </Text>
        <FileField
          label={translate('treinamentoT.selecionarArquivo')}
          invitation={translate('treinamentoT.botaoSelecionar')}
          value={file?.name}
          filters={filters.map(({ name, extensions }) => ({ name: translate(name), extensions: [...extensions] }))}
          onPick={readFile}
          onRemove={() => endForm(trainingForm)}
        />
        <Text size="sm" c="dimmed">
          {translate('limitesArquivo.formatosPermitidos')} TXT, PDF, DOCX, XLS, XLSX, PNG, JPG, JPEG, WAV
        </Text>
        {share !== undefined && (
          <div className={classes.reading} role="status">
            <Text>{translate(share < 0.5 ? 'treinamentoT.fazendoLeitura' : 'training.organizing')}</Text>
            <Progress value={100 * share} aria-hidden />
          </div>
        )}
      </section>
      <Content />
    </div>
  )
}

function Content() {
  const translate = useTranslate()
  const { file, text, share } = useForm(trainingForm)
  const engine = useSetting('IA_SELECIONADA_TREINAR_IA')
  const answering = useSetting('AI_SELECTED')
  const model = useSetting('GROK_MODEL')
  const [isTraining, setTraining] = useState(false)

  async function startTraining() {
    setTraining(true)
    await train()
    setTraining(false)
  }

  return (
    <section className={classes.panel}>
      <LongText
        label={translate('treinamentoT.conteudoArquivo')}
        placeholder={translate('treinamentoT.placeholderConteudo')}
        lines={8}
        mostLines={20}
        disabled={share !== undefined}
        value={text}
        onChange={event => changeForm(trainingForm, { text: event.target.value })}
      />
      <div className={classes.below}>
        <Text size="sm" c="dimmed">
          {translate('treinamentoT.caracteres')}: {formatNumber(text.length)}
        </Text>
        {text && (
          <Button variant="default" onClick={() => endForm(trainingForm)}>
            {translate('treinamentoT.limpar')}
          </Button>
        )}
      </div>
      <div className={classes.engine}>
        <SettingChoice
          setting="IA_SELECIONADA_TREINAR_IA"
          label={translate('treinamentoT.modeloIA')}
          options={engineOptions}
        />
        {engine === 'GROK' && (
          <ModelChoice
            label={translate('treinamentoT.modeloDaGROK')}
            engine="GROK"
            value={model}
            onChoose={chosen => changeSettings({ GROK_MODEL: chosen })}
          />
        )}
      </div>
      {engine !== answering && isChatEngine(answering) && (
        <Missing>{translate('training.otherEngine', { engine: answering })}</Missing>
      )}
      <div className={classes.below}>
        <Text size="sm">
          {translate('treinamentoT.instrucoes3')}{' '}
          {text && translate('training.earlier', { settings: translate('inicioT.configuracoesDeIA') })}
        </Text>
        <Button disabled={!text || !file} loading={isTraining} onClick={startTraining}>
          {translate('treinamentoT.botaoTreinar')}
        </Button>
      </div>
    </section>
  )
}
