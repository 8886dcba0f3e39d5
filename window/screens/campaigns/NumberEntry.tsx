import { Text, Textarea } from '@mantine/core'
import { memo, useDeferredValue, useMemo } from 'react'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import { NoNumbers, type NumberFile, NumberFileButton } from '../../ui/numbers/index.ts'
import { toast } from '../../ui/toast.ts'
import classes from './campaigns.module.css'
import { type CampaignForm, readNumbers } from './form.ts'
import { endings, importCampaignNumbers } from './import.ts'

interface Props extends Pick<CampaignForm, 'numeros' | 'imported'> {
  onChange: (changes: Partial<CampaignForm>) => void
}

/** Takes numbers as they are typed, pasted or imported. Thousands are not drawn anew for what changes beside them. */
export const NumberEntry = memo(({ numeros, imported, onChange }: Props) => {
  const translate = useTranslate()
  const settled = useDeferredValue(numeros)
  const read = useMemo(() => readNumbers(settled), [settled])

  function add(file: NumberFile) {
    onChange({ numeros: [numeros.trimEnd(), ...file.numbers].filter(Boolean).join('\n'), imported: file })
    if (file.numbers.length === 0) toast.error(translate('lists.noneToImport'))
    else toast.success(translate('campaigns.imported', { count: formatNumber(file.numbers.length) }))
  }

  return (
    <div className={classes.numbers}>
      <Textarea
        label={translate('campaigns.list')}
        placeholder={`5511999990000\n5511999991111\n... ${translate('campaigns.listExample')}`}
        rows={7}
        value={numeros}
        onChange={event => onChange({ numeros: event.target.value })}
      />
      <NumberFileButton
        label={translate('campaigns.import')}
        endings={endings}
        read={importCampaignNumbers}
        onRead={add}
      />
      <Text size="sm" c="dimmed" role="status">
        {read.numbers.length > 0 && translate('campaigns.numbers', { count: formatNumber(read.numbers.length) })}
        {imported &&
          ` · ${translate('campaigns.importedFrom', { count: formatNumber(imported.numbers.length), file: imported.name })}`}
      </Text>
      <NoNumbers entries={read.others} />
    </div>
  )
})
