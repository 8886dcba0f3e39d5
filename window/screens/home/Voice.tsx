import { currentVoice, hasEnded } from '../../../shared/models.ts'
import type { GeminiVoice, OpenAiVoice } from '../../../shared/settings.ts'
import { updateDraftField, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Choice, SettingChoice, SettingSwitch } from '../../ui/fields/index.ts'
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
      onChoose={voice => updateDraftField('VOZ_DO_ASSISTENTE', voice)}
    />
  )
}

/** Whether the assistant answers aloud, and how it sounds. */
export function Voice({ engine }: { engine: 'GPT' | 'GEMINI' }) {
  const translate = useTranslate()
  return (
    <div className={classes.voice}>
      <SettingSwitch
        setting="RESPONDER_AUDIO_POR_VOZ"
        label={translate('inicioT.apiDeVoz')}
        description={translate('engines.voiceHelp')}
      />
      {engine === 'GPT' ? (
        <div className={classes.pair}>
          <OpenAiVoiceChoice />
          <VoiceStyleChoice />
        </div>
      ) : (
        <SettingChoice
          setting="GEMINI_VOICE"
          label={translate('engines.geminiVoice')}
          options={geminiVoices.map(voice => ({ value: voice, label: translate(`geminiVoices.${voice}`) }))}
        />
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
