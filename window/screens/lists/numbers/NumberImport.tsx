import { Button, Text, Title } from '@mantine/core'
import { IconUpload } from '@tabler/icons-react'
import { useState } from 'react'
import { formatNumber, translate, useTranslate } from '../../../i18n/index.ts'
import { type NumberFile, NumberFileButton } from '../../../ui/numbers/index.ts'
import { refuse, toast } from '../../../ui/toast.ts'
import type { NumberFamily } from '../families.ts'
import lists from '../lists.module.css'
import { changeNumbers } from './editing.ts'
import { ImportPreview } from './ImportPreview.tsx'
import { endings, readNumbers } from './import.ts'
import classes from './numbers.module.css'

/** Takes the numbers of a file, once the owner has seen what was found in it. */
export function NumberImport({ family }: { family: NumberFamily }) {
  const translate = useTranslate()
  const [file, setFile] = useState<NumberFile>()
  return (
    <section className={lists.panel}>
      <Title order={2} size="h4">
        {translate(`${family.texts}.importarNumeros`)}
      </Title>
      <div className={classes.buttons}>
        <NumberFileButton
          label={translate(`${family.texts}.selecionarArquivo`)}
          endings={endings}
          read={readNumbers}
          onRead={setFile}
        />
        <Button
          disabled={!file}
          leftSection={<IconUpload size={18} />}
          onClick={() => file && importNumbers(family, file.numbers) && setFile(undefined)}
        >
          {translate(`${family.texts}.importarLista`)}
        </Button>
      </div>
      {file && <ImportPreview family={family} file={file} clear={() => setFile(undefined)} />}
      {!file?.numbers.length && (
        <Text size="sm" c="dimmed">
          {translate(`${family.texts}.instrucoesImportacao`)}
          <br />
          {translate('limitesArquivo.limiteGeral')} - {translate('limitesArquivo.formatosPermitidos')} TXT, XLS, XLSX
        </Text>
      )}
    </section>
  )
}

/** Whether they are in the selected list now. */
function importNumbers(family: NumberFamily, imported: string[]): boolean {
  if (imported.length === 0) return refuse(translate('lists.noneToImport'))
  const isDone = changeNumbers(family, numbers => [...new Set([...numbers, ...imported])])
  if (isDone) toast.success(translate('lists.imported', { count: formatNumber(imported.length) }))
  return isDone
}
