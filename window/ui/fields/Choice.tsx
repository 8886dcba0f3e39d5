import { Select, type SelectProps } from '@mantine/core'

export interface Option {
  value: string
  label: string
}

interface OptionGroup {
  group: string
  items: Option[]
}

interface Props
  extends Pick<SelectProps, 'label' | 'description' | 'placeholder' | 'disabled' | 'error' | 'inputWrapperOrder'> {
  value: string
  options: (Option | OptionGroup)[]
  onChoose: (value: string) => void
}

/** A list to choose from. A value that it doesn't hold shows as the first entry, and changes only when one is chosen. */
export function Choice({ value, options, onChoose, ...select }: Props) {
  const entries = options.flatMap(option => ('items' in option ? option.items : option))
  const shown = entries.some(entry => entry.value === value) ? value : entries[0]?.value
  return (
    <Select
      {...select}
      data={options}
      value={shown ?? null}
      allowDeselect={false}
      checkIconPosition="right"
      // Also tells of the entry that is shown already, which may not be the stored one.
      onOptionSubmit={onChoose}
    />
  )
}
