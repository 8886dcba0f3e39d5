import { intents, isSought } from '../../../shared/intents.ts'
import { useSetting, useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { FeatureSwitch, SettingSwitch, SettingText } from '../../ui/fields/index.ts'
import classes from './notices.module.css'

/** What customers may want that the staff is to hear of. */
export function Intents() {
  const translate = useTranslate()
  const isByModel = useSetting('IA_PARA_INTENCAO') === true
  const areSought = useSettings(settings => intents.some(intent => isSought(settings, intent)))
  return (
    <section className={classes.panel}>
      <div>
        <FeatureSwitch setting="RESUMO_HABILITADO" missing={!areSought && 'lacks.intent'} />
        <SettingSwitch
          setting="IA_PARA_INTENCAO"
          label={translate('resumoConversaT.iaParaIntencao')}
          description={translate(isByModel ? 'notices.described' : 'notices.exact')}
        />
      </div>
      <div className={classes.intents}>
        {intents.map(intent => (
          <div key={intent}>
            <SettingText
              setting={`INTENCAO_${intent}_MENSAGEM`}
              lines={2}
              trimmed
              label={translate(`resumoConversaT.intencao${intent}`)}
              placeholder={translate(`resumoConversaT.placeholderItencao${intent}`)}
            />
            <SettingSwitch
              setting={`INTENCAO_${intent}_ATIVO`}
              label={translate(`resumoConversaT.ativarIntencao${intent}`)}
            />
          </div>
        ))}
      </div>
    </section>
  )
}
