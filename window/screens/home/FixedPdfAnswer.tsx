import { useSetting } from '../../dashboard/index.ts'
import { SettingText } from '../../ui/fields/index.ts'
import classes from './Home.module.css'

/** What every PDF is answered with, for as long as that is switched on. */
export function FixedPdfAnswer() {
  if (useSetting('RESPOSTA_FIXA_PDF') !== 'habilitada') return null
  return (
    <div className={classes.fixedAnswer}>
      <SettingText
        setting="MENSAGEM_RESPOSTA_FIXA_PDF"
        lines={2}
        label="Mensagem de resposta fixa:"
        description="Esta mensagem será enviada automaticamente quando um PDF for recebido, sem análise pela IA."
        placeholder="Digite a mensagem que será enviada quando um PDF for recebido..."
      />
    </div>
  )
}
