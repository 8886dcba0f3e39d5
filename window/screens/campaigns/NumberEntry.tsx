import { Text, Textarea } from '@mantine/core'
import { useMemo, useState } from 'react'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import { type NumberFile, NumberFileButton } from '../../ui/numbers/index.ts'
import { toast } from '../../ui/toast.ts'
import classes from './campaigns.module.css'
import { readNumbers } from './form.ts'
import { endings, importCampaignNumbers } from './import.ts'

const MOST_SHOWN = 3

interface Props {
  numbers: string
  onChange: (numbers: string) => void
}

/** Takes numbers as they are typed, pasted or imported. */
export function NumberEntry({ numbers, onChange }: Props) {
  const translate = useTranslate()
  const [imported, setImported] = useState<NumberFile>()
  const read = useMemo(() => readNumbers(numbers), [numbers])

  function add(file: NumberFile) {
    setImported(file)
    onChange([numbers.trimEnd(), ...file.numbers].filter(Boolean).join('\n'))
    toast.success(`${formatNumber(file.numbers.length)} números importados com sucesso!`)
  }

  return (
    <div className={classes.numbers}>
      <Textarea
        label="Lista de Números (um por linha):"
        placeholder={
          '5511999990000\n5511999991111\n... Ou clique em "Importar Arquivo" para carregar números de TXT, CSV ou Excel'
        }
        rows={7}
        value={numbers}
        onChange={event => onChange(event.target.value)}
      />
      <NumberFileButton label="Importar Arquivo" endings={endings} read={importCampaignNumbers} onRead={add} />
      <Text size="sm" c="dimmed" role="status">
        {translate('campaigns.numbers', { count: formatNumber(read.numbers.length) })}
        {imported &&
          numbers &&
          ` · ✅ ${formatNumber(imported.numbers.length)} números importados do arquivo ${imported.name}`}
      </Text>
      {read.others.length > 0 && (
        <Text size="sm" c="orange.4">
          {translate('campaigns.noNumbers', { entries: read.others.slice(0, MOST_SHOWN).join(', ') })}
          {read.others.length > MOST_SHOWN && ` (+${formatNumber(read.others.length - MOST_SHOWN)})`}
        </Text>
      )}
    </div>
  )
}
