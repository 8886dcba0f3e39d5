import { Textarea } from '@mantine/core'
import { useMemo, useState } from 'react'
import { REGISTRATION_WORD } from '../../../shared/campaigns.ts'
import { mergeNumbers } from '../../../shared/merge.ts'
import { telephoneOf } from '../../../shared/telephones.ts'
import { changeSettings, useSetting, useSettings } from '../../dashboard/index.ts'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import { isOn, SettingEngine, SettingText } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { NoNumbers } from '../../ui/numbers/index.ts'
import classes from './campaigns.module.css'

/** What holds for all campaigns of an account. */
export function Options({ isWriting }: { isWriting: boolean }) {
  const translate = useTranslate()
  const ignoresOptOuts = useSettings(
    ({ DISPARO_INTELIGENTE_ATIVO, OPT_OUT_FOLLOWUP }) => DISPARO_INTELIGENTE_ATIVO && !isOn(OPT_OUT_FOLLOWUP),
  )
  return (
    <section className={classes.panel}>
      {ignoresOptOuts && <Missing screen="followup">{translate('campaigns.noOptOut')}</Missing>}
      <Blacklist />
      <SettingText
        setting="SENHA_DISPARO_IA"
        label={translate('campaigns.password')}
        description={translate('campaigns.passwordHelp', { word: REGISTRATION_WORD })}
        placeholder={translate('campaigns.passwordExample')}
        secret
      />
      <SettingEngine
        engine="IA_DISPARO_INTELIGENTE"
        model="MODEL_IA_DISPARO_INTELIGENTE"
        label={translate('campaigns.engine')}
        withoutKey={isWriting ? 'campaigns.noKey' : undefined}
      />
    </section>
  )
}

function Blacklist() {
  const translate = useTranslate()
  const numbers = useSetting('BLACKLIST_DISPARO_INTELIGENTE') ?? []
  // Drawn anew from the list, the field would not take a line break.
  const [typed, setTyped] = useState<string>()
  const others = useMemo(() => numbers.filter(number => !telephoneOf(number)), [numbers])

  const listed = numbers.join('\n')
  const shown = typed ?? listed

  /** Customers who opt out while the owner types stay on the list. */
  function change(text: string) {
    setTyped(text)
    changeSettings({
      BLACKLIST_DISPARO_INTELIGENTE: mergeNumbers(entriesIn(shown), entriesIn(listed), entriesIn(text)),
    })
  }

  return (
    <div>
      <Textarea
        label={translate('campaigns.blacklist')}
        description={translate('campaigns.blacklistHelp', { count: formatNumber(numbers.length) })}
        placeholder={`5511999990000\n5511999991111\n... ${translate('campaigns.blacklistExample')}`}
        rows={5}
        value={shown}
        onChange={event => change(event.target.value)}
        onBlur={() => setTyped(undefined)}
      />
      <NoNumbers entries={others} />
    </div>
  )
}

const entriesIn = (text: string): string[] =>
  text
    .split(/[\n,;]/)
    .map(entry => entry.trim())
    .filter(Boolean)
