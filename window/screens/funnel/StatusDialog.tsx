import { Button } from '@mantine/core'
import { useState } from 'react'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import { closeDialog } from '../../dashboard/index.ts'
import { Dialog } from '../../dialogs/index.tsx'
import { useTranslate } from '../../i18n/index.ts'
import { Choice } from '../../ui/fields/index.ts'
import { statusTexts } from './customers.ts'
import classes from './Funnel.module.css'

type Status = FollowUpRecord['status']

const statuses = ['NO FUNIL', 'COMPROU', 'FINALIZOU SEM AÇÃO', 'OPT-OUT'] as const

interface Props {
  customer: FollowUpRecord | undefined
  onConfirm: (customer: FollowUpRecord, status: Status) => void
}

/** Keeps the choice for the next customer: they are often seen to one after another. */
export function FollowUpStatusDialog({ customer, onConfirm }: Props) {
  const translate = useTranslate()
  const [status, setStatus] = useState<Status>()
  return (
    <Dialog
      name="follow-up-status"
      title={`${translate('followUpDialog.alterarStatus')} - ${customer?.nome || translate('funnel.customer')}`}
    >
      <div className={classes.dialog}>
        <Choice
          label={translate('followUpDialog.novoStatus')}
          value={status ?? ''}
          options={[
            { value: '', label: translate('followUpDialog.selecioneUmStatus') },
            ...statuses.map(value => ({ value, label: translate(statusTexts[value]) })),
          ]}
          onChoose={value => value && setStatus(value as Status)}
        />
        <div className={classes.buttons}>
          <Button variant="default" onClick={closeDialog}>
            {translate('followUpDialog.cancelar')}
          </Button>
          <Button
            disabled={!status}
            onClick={() => {
              if (customer && status) onConfirm(customer, status)
              closeDialog()
            }}
          >
            {translate('followUpDialog.confirmarAlteracao')}
          </Button>
        </div>
      </div>
    </Dialog>
  )
}
