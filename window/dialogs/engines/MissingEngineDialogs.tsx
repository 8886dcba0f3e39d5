import { Button, Text } from '@mantine/core'
import { chatEngineOf, closeDialog, type DialogName, openDialog, useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Dialog } from '../Dialog.tsx'
import classes from './engines.module.css'

/** Says which engine is still to be set up for what the owner wants, and leads there. */
export function MissingEngineDialogs() {
  const translate = useTranslate()
  const engine = useSettings(chatEngineOf)
  const dialogs: { name: DialogName; message: string; more?: string; action: string; next: DialogName }[] = [
    {
      name: 'engine-missing',
      message: translate('inicioT.alertWhatsappIA'),
      action: translate('inicioT.configuracoesDeIA'),
      next: engine,
    },
    {
      name: 'voice-without-openai',
      message: translate('grokApiVozConfirmDialog.aviso2'),
      more: translate('grokApiVozConfirmDialog.cliqueEmConfirmar'),
      action: translate('grokApiVozConfirmDialog.confirmar'),
      next: 'GPT',
    },
  ]
  return dialogs.map(({ name, message, more, action, next }) => (
    <Dialog key={name} name={name} title={`⚠️ ${translate('grokApiVozConfirmDialog.aviso')}`}>
      <div className={classes.form}>
        <div>
          <Text>{message}</Text>
          {more && (
            <Text size="sm" c="dimmed" mt="xs">
              {more}
            </Text>
          )}
        </div>
        <div className={classes.buttons}>
          <Button variant="default" onClick={closeDialog}>
            {translate('grokApiVozConfirmDialog.cancelar')}
          </Button>
          <Button data-autofocus onClick={() => openDialog(next)}>
            {action}
          </Button>
        </div>
      </div>
    </Dialog>
  ))
}
