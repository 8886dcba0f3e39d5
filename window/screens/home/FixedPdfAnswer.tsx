import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingText } from '../../ui/fields/index.ts'
import classes from './Home.module.css'

/** What every PDF is answered with, for as long as that is switched on. */
export function FixedPdfAnswer() {
  const translate = useTranslate()
  if (useSetting('RESPOSTA_FIXA_PDF') !== 'habilitada') return null
  return (
    <div className={classes.fixedAnswer}>
      <SettingText
        setting="MENSAGEM_RESPOSTA_FIXA_PDF"
        lines={2}
        label={translate('replies.fixedPdf')}
        description={translate('replies.fixedPdfHelp')}
        placeholder={translate('replies.fixedPdfExample')}
      />
    </div>
  )
}
