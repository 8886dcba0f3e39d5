import { Button, Input, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import { changeForm, useForm } from '../../../dashboard/index.ts'
import { useTranslate } from '../../../i18n/index.ts'
import { LongText } from '../../../ui/fields/index.ts'
import { FileField } from '../../../ui/files/index.ts'
import lists from '../lists.module.css'
import { addFile, fileForm } from './actions.ts'
import classes from './files.module.css'

/** Puts an entry together: what the customer asks for, and what he gets. */
export function NewFile() {
  const translate = useTranslate()
  const entry = useForm(fileForm)
  const [isAdding, setAdding] = useState(false)

  async function add(event: FormEvent) {
    event.preventDefault()
    setAdding(true)
    await addFile(entry)
    setAdding(false)
  }

  return (
    <form className={lists.panel} onSubmit={add}>
      <div className={classes.exchange}>
        <fieldset>
          <legend>{translate('lists.customerAsks')}</legend>
          <TextInput
            label={translate('listadearquivosT.insiraOPrompt')}
            description={translate('listadearquivosT.exemplo')}
            placeholder={translate('listadearquivosT.digiteInputArquivo')}
            value={entry.prompt}
            onChange={event => changeForm(fileForm, { prompt: event.target.value })}
          />
          <Input.Description>{translate('lists.anyWords')}</Input.Description>
        </fieldset>
        <fieldset>
          <legend>{translate('lists.assistantSends')}</legend>
          <FileField
            label={translate('listadearquivosT.selecioneUmArquivo')}
            invitation={translate('listadearquivosT.cliqueParaSelecionar')}
            value={entry.picked?.name}
            onPick={picked => changeForm(fileForm, { picked })}
          />
          <LongText
            label={translate('lists.message')}
            placeholder={translate('lists.messageExample')}
            lines={2}
            mostLines={8}
            value={entry.message}
            onChange={event => changeForm(fileForm, { message: event.target.value })}
          />
        </fieldset>
      </div>
      <Button className={classes.add} type="submit" loading={isAdding}>
        {translate('listadearquivosT.adicionarArquivo')}
      </Button>
    </form>
  )
}
