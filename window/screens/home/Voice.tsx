import type { GeminiVoice, OpenAiVoice } from '../../../shared/settings.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingChoice, SettingSwitch } from '../../ui/fields/index.ts'
import { VoiceStyleChoice } from '../../voices/index.ts'
import classes from './Home.module.css'

const openAiVoices: Record<OpenAiVoice, string> = {
  alloy: 'Alloy',
  ash: 'Ash',
  ballad: 'Ballad',
  coral: 'Coral',
  echo: 'Echo',
  fable: 'Fable',
  onyx: 'Onyx',
  nova: 'Nova',
  sage: 'Sage',
  shimmer: 'Shimmer',
  verse: 'Verse',
}

const geminiVoices: Record<GeminiVoice, string> = {
  Kore: 'Kore (Feminina - Coreano)',
  Puck: 'Puck (Masculino - Americano)',
  Charon: 'Charon (Masculino - Britânico)',
  Fenrir: 'Fenrir (Masculino - Alemão)',
  Astra: 'Astra (Feminina - Australiano)',
}

const optionsOf = (voices: Record<string, string>) => Object.entries(voices).map(([value, label]) => ({ value, label }))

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
          <SettingChoice
            setting="VOZ_DO_ASSISTENTE"
            label={translate('inicioT.voz')}
            options={optionsOf(openAiVoices)}
          />
          <VoiceStyleChoice />
        </div>
      ) : (
        <SettingChoice setting="GEMINI_VOICE" label="Voz Gemini (TTS)" options={optionsOf(geminiVoices)} />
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
