import { ActionIcon, Input } from '@mantine/core'
import { IconFileText, IconFileUpload, IconX } from '@tabler/icons-react'
import { useId } from 'react'
import { useTranslate } from '../../i18n/index.ts'
import classes from './FileField.module.css'
import { type FileFilters, type PickedFile, pickFile } from './pick.ts'

interface Props {
  label: string
  /** What the field says while no file is chosen. */
  invitation: string
  /** The name of the chosen file. */
  value: string | undefined
  /** Which files are offered; without them, all. */
  filters?: FileFilters
  onPick: (file: PickedFile) => void
  /** Where the owner may change his mind. */
  onRemove?: () => void
}

/** A file of the owner's computer, chosen at a click. */
export function FileField({ label, invitation, value, filters, onPick, onRemove }: Props) {
  const translate = useTranslate()
  const id = useId()
  const Icon = value ? IconFileText : IconFileUpload

  async function pick() {
    const file = await pickFile(filters)
    if (file) onPick(file)
  }

  return (
    <Input.Wrapper
      label={label}
      labelElement="div"
      labelProps={{ id: `${id}-label` }}
      description={translate('listadearquivosT.limiteArquivo')}
    >
      <div className={classes.row}>
        <button type="button" id={id} aria-labelledby={`${id}-label ${id}`} className={classes.file} onClick={pick}>
          <Icon size={20} aria-hidden />
          {value || invitation}
        </button>
        {value && onRemove && (
          <ActionIcon
            variant="subtle"
            color="gray"
            aria-label={`${translate('listadearquivosT.remover')} ${value}`}
            onClick={onRemove}
          >
            <IconX size={18} />
          </ActionIcon>
        )}
      </div>
    </Input.Wrapper>
  )
}
