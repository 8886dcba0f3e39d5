import { currentVoice, hasEnded } from '../../../shared/models.ts'
import type { GeminiVoice, OpenAiVoice } from '../../../shared/settings.ts'
import { type ChatEngine, changeSettings, missingIn, useSetting, useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Choice, isOn, SettingChoice, SettingSwitch } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { VoiceStyleChoice } from '../../voices/index.ts'
import classes from './Home.module.css'

const openAiVoices: Record<OpenAiVoice, string> = {
  alloy: 'Alloy',
  ash: 'Ash',
  ballad: 'Ballad',
  cedar: 'Cedar',
  coral: 'Coral',
  echo: 'Echo',
  fable: 'Fable',
  marin: 'Marin',
  nova: 'Nova',
  onyx: 'Onyx',
  sage: 'Sage',
  shimmer: 'Shimmer',
  verse: 'Verse',
}

const openAiOptions = Object.entries(openAiVoices).map(([value, label]) => ({ value, label }))

const geminiVoices = ['Kore', 'Puck', 'Charon', 'Fenrir'] as const satisfies GeminiVoice[]

/** Offers the voices that the maker still has; in place of one that is gone shows the one that speaks now. */
function OpenAiVoiceChoice() {
  const translate = useTranslate()
  const stored = useSetting('VOZ_DO_ASSISTENTE') ?? ''
  return (
    <Choice
      label={translate('inicioT.voz')}
      value={currentVoice(stored)}
      options={openAiOptions.filter(({ value }) => !hasEnded(value))}
      onChoose={voice => changeSettings({ VOZ_DO_ASSISTENTE: voice as OpenAiVoice })}
    />
  )
}

/** Whether the assistant answers aloud, and how it sounds. Grok speaks with OpenAI's voices. */
export function Voice({ engine }: { engine: ChatEngine }) {
  const translate = useTranslate()
  const isMute = useSettings(
    settings => engine === 'GROK' && isOn(settings.RESPONDER_AUDIO_POR_VOZ) && missingIn(settings, 'GPT') === 'key',
  )
  return (
    <div className={classes.voice}>
      <SettingSwitch
        setting="RESPONDER_AUDIO_POR_VOZ"
        label={translate('inicioT.apiDeVoz')}
        description={
          isMute ? <Missing>{translate('grokApiVozConfirmDialog.aviso2')}</Missing> : translate('engines.voiceHelp')
        }
      />
      {engine === 'GEMINI' ? (
        <SettingChoice
          setting="GEMINI_VOICE"
          label={translate('engines.geminiVoice')}
          options={geminiVoices.map(voice => ({ value: voice, label: translate(`geminiVoices.${voice}`) }))}
        />
      ) : (
        <div className={classes.pair}>
          <OpenAiVoiceChoice />
          <VoiceStyleChoice />
        </div>
      )}
      <SettingSwitch
        setting="RESPONDER_APENAS_AUDIO_COM_AUDIO"
        label={translate('inicioT.responderApenasAudioComAudio')}
        description={translate('inicioT.alertAudio')}
        also={{ RESPONDER_AUDIO_POR_VOZ: 'habilitada' }}
      />
    </div>
  )
}
