import { Input } from '@mantine/core'
import { IconFileText, IconFileUpload } from '@tabler/icons-react'
import { useId } from 'react'
import { useTranslate } from '../../i18n/index.ts'
import classes from './FileField.module.css'
import { type PickedFile, pickFile } from './pick.ts'

interface Props {
  label: string
  /** What the field says while no file is chosen. */
  invitation: string
  /** The name of the chosen file. */
  value: string | undefined
  onPick: (file: PickedFile) => void
}

/** A file of the owner's computer, chosen at a click. */
export function FileField({ label, invitation, value, onPick }: Props) {
  const translate = useTranslate()
  const id = useId()
  const Icon = value ? IconFileText : IconFileUpload

  async function pick() {
    const file = await pickFile()
    if (file) onPick(file)
  }

  return (
    <Input.Wrapper
      label={label}
      labelElement="div"
      labelProps={{ id: `${id}-label` }}
      description={translate('listadearquivosT.limiteArquivo')}
    >
      <button type="button" id={id} aria-labelledby={`${id}-label ${id}`} className={classes.file} onClick={pick}>
        <Icon size={20} aria-hidden />
        {value || invitation}
      </button>
    </Input.Wrapper>
  )
}
