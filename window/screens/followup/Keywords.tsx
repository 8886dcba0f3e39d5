/*
 * Draws one block for each entry of a constant table: the switch of a feature and below it the
 * text field for its keyword. Both are given only the name of a setting, so no stored value passes
 * through here. The settings are read just to decide whether a warning appears beside the opt-out
 * switch.
 */
import { useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { helpBelow, isOn, SettingSwitch, SettingText } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import classes from './FollowUp.module.css'

/**
 * `as const` keeps the setting names and text keys as literal types and makes `example` a pair, so
 * that the lead and the word taken from it are known to be there. The word is the second of the
 * two and is shown in bold.
 */
const keywords = [
  {
    feature: 'COMPROU_FOLLOWUP',
    keyword: 'PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP',
    title: 'followUpT.palavraChaveComprou',
    texts: ['followUpT.mensagemConversao', 'followUpT.mensagemConversao2'],
    example: ['followUpT.exemplo', 'followUpT.jaComprei'],
  },
  {
    feature: 'OPT_OUT_FOLLOWUP',
    keyword: 'PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP',
    title: 'followUpT.optOutFollowUp',
    texts: ['followUpT.mensagemOptOut', 'followUpT.mensagemOptOut2'],
    example: ['followUpT.mensagemOptOut3', 'followUpT.sair'],
  },
] as const

/** The words with which customers leave the funnel. */
export function Keywords() {
  const translate = useTranslate()
  // True only while follow-ups are on and the opt-out switch is off. With FOLLOW_UP off there is
  // no warning.
  const ignoresOptOuts = useSettings(settings => isOn(settings.FOLLOW_UP) && !isOn(settings.OPT_OUT_FOLLOWUP))
  return (
    <section className={`${classes.panel} ${classes.columns}`}>
      {keywords.map(({ feature, keyword, title, texts, example: [lead, word] }) => (
        <div key={keyword} className={classes.keyword}>
          <SettingSwitch
            setting={feature}
            label={translate(title)}
            description={
              <>
                {texts.map(text => translate(text)).join(' ')}
                {feature === 'OPT_OUT_FOLLOWUP' && ignoresOptOuts && (
                  <>
                    <br />
                    <Missing>{translate('followUp.noOptOut')}</Missing>
                  </>
                )}
              </>
            }
          />
          <SettingText
            setting={keyword}
            label={translate('fluxo.palavraChave')}
            placeholder={translate('fluxo.palavraChave')}
            inputWrapperOrder={helpBelow}
            description={
              <>
                {translate(lead)} <b>{translate(word)}</b>
              </>
            }
            trimmed
          />
        </div>
      ))}
    </section>
  )
}
