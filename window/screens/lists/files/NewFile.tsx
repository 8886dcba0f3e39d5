import { Button, Input, Textarea, TextInput } from '@mantine/core'
import { IconFileText, IconFileUpload } from '@tabler/icons-react'
import { type FormEvent, useId, useState } from 'react'
import { useTranslate } from '../../../i18n/index.ts'
import lists from '../lists.module.css'
import { addFile, type PickedFile, pickFile } from './actions.ts'
import classes from './files.module.css'

/** Puts an entry together: what the customer asks for, and what he gets. */
export function NewFile() {
  const translate = useTranslate()
  const [picked, setPicked] = useState<PickedFile>()
  const [prompt, setPrompt] = useState('')
  const [message, setMessage] = useState('')
  const [isAdding, setAdding] = useState(false)

  async function pick() {
    const file = await pickFile()
    if (file) setPicked(file)
  }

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
          <FileField picked={picked} pick={pick} />
          <Textarea
            label="💬 Mensagem (Opcional):"
            description={translate('lists.messageHelp')}
            placeholder="Digite uma mensagem para enviar junto com o arquivo (opcional)"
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

function FileField({ picked, pick }: { picked?: PickedFile; pick: () => void }) {
  const translate = useTranslate()
  const id = useId()
  const Icon = picked ? IconFileText : IconFileUpload
  return (
    <Input.Wrapper
      label={translate('listadearquivosT.selecioneUmArquivo')}
      labelElement="div"
      labelProps={{ id: `${id}-label` }}
      description={translate('listadearquivosT.limiteArquivo')}
    >
      <button type="button" id={id} aria-labelledby={`${id}-label ${id}`} className={classes.picked} onClick={pick}>
        <Icon size={20} aria-hidden />
        {picked?.name ?? translate('listadearquivosT.cliqueParaSelecionar')}
      </button>
    </Input.Wrapper>
  )
}
