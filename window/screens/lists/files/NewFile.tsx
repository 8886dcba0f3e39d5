import { Button, Input, Textarea, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import { useTranslate } from '../../../i18n/index.ts'
import { FileField, type PickedFile } from '../../../ui/files/index.ts'
import lists from '../lists.module.css'
import { addFile } from './actions.ts'
import classes from './files.module.css'

/** Puts an entry together: what the customer asks for, and what he gets. */
export function NewFile() {
  const translate = useTranslate()
  const [picked, setPicked] = useState<PickedFile>()
  const [prompt, setPrompt] = useState('')
  const [message, setMessage] = useState('')
  const [isAdding, setAdding] = useState(false)

  async function add(event: FormEvent) {
    event.preventDefault()
    setAdding(true)
    if (await addFile(picked, prompt, message)) {
      setPicked(undefined)
      setPrompt('')
      setMessage('')
    }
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
            value={prompt}
            onChange={event => setPrompt(event.target.value)}
          />
          <Input.Description>{translate('lists.anyWords')}</Input.Description>
        </fieldset>
        <fieldset>
          <legend>{translate('lists.assistantSends')}</legend>
          <FileField
            label={translate('listadearquivosT.selecioneUmArquivo')}
            invitation={translate('listadearquivosT.cliqueParaSelecionar')}
            value={picked?.name}
            onPick={setPicked}
          />
          <Textarea
            label={translate('lists.message')}
            description={translate('lists.messageHelp')}
            placeholder={translate('lists.messageExample')}
            autosize
            minRows={2}
            maxRows={8}
            value={message}
            onChange={event => setMessage(event.target.value)}
          />
        </fieldset>
      </div>
      <Button className={classes.add} type="submit" loading={isAdding}>
        {translate('listadearquivosT.adicionarArquivo')}
      </Button>
    </form>
  )
}
