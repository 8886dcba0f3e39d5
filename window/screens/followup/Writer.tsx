/*
 * Lets the owner choose between a fixed text and a model, and puts the choice into MODEL_FOLLOWUP
 * at once. The fields for engine and model are drawn unless that setting is 'texto-fixo'.
 */
import { changeSettings, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { isOn, Segments, SettingEngine } from '../../ui/fields/index.ts'
import classes from './FollowUp.module.css'

/** Who words the messages: the owner himself, or a model of his choice. */
export function Writer() {
  const translate = useTranslate()
  const mode = useSetting('MODEL_FOLLOWUP')
  // The text about a missing key is handed to SettingEngine only while follow-ups are on;
  // otherwise it gets undefined.
  const isFollowing = isOn(useSetting('FOLLOW_UP'))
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
      {mode !== 'texto-fixo' && (
        <SettingEngine
          engine="IA_FOLLOW_UP"
          model="MODEL_IA_FOLLOW_UP"
          label={translate('followUpT.modeloIA')}
          withoutKey={isFollowing ? 'followUp.noKey' : undefined}
        />
      )}
    </section>
  )
}
