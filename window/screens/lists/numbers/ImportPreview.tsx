import { Button, Text } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { formatNumber, useTranslate } from '../../../i18n/index.ts'
import type { NumberFile } from '../../../ui/numbers/index.ts'
import { PhoneNumber } from '../../../ui/PhoneNumber.tsx'
import type { NumberFamily } from '../families.ts'
import classes from './numbers.module.css'

interface Props {
  family: NumberFamily
  file: NumberFile
  clear: () => void
}

const MOST_SHOWN = 10

export function ImportPreview({ family, file: { name, numbers }, clear }: Props) {
  const translate = useTranslate()
  const title = translate(`${family.texts}.previaNumeros`)
  return (
    <div className={classes.preview}>
      <Text size="sm" role="status">
        {translate(`${family.texts}.arquivoSelecionado`)}: <strong>{name}</strong>
        <br />
        {numbers.length > 0
          ? `${formatNumber(numbers.length)} ${translate(`${family.texts}.numerosEncontrados`)}`
          : translate(`${family.texts}.nenhumNumeroCarregado`)}
      </Text>
      {numbers.length > 0 && (
        <>
          <ul aria-label={title} title={title}>
            {numbers.slice(0, MOST_SHOWN).map((number, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a file may hold a number twice
              <li key={index}>
                <PhoneNumber number={number} />
              </li>
            ))}
            {numbers.length > MOST_SHOWN && (
              <li>
                +{formatNumber(numbers.length - MOST_SHOWN)} {translate(`${family.texts}.maisNumeros`)}
              </li>
            )}
          </ul>
          <Button size="xs" variant="subtle" color="gray" leftSection={<IconTrash size={16} />} onClick={clear}>
            {translate(`${family.texts}.limparPrevia`)}
          </Button>
        </>
      )}
    </div>
  )
}
