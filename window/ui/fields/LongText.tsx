import { Textarea, type TextareaProps } from '@mantine/core'
import classes from './fields.module.css'

interface Props extends Omit<TextareaProps, 'rows' | 'autosize' | 'minRows' | 'maxRows'> {
  /** How many lines show at first; the field grows with its text. */
  lines: number
  mostLines?: number
}

/** A field for several lines. The browser makes it grow: whoever types in a long text must not wait for each letter. */
export const LongText = ({ lines, mostLines = 16, ...field }: Props) => (
  <Textarea
    {...field}
    rows={lines}
    classNames={{ input: classes.long }}
    styles={{ input: { minHeight: heightOf(lines), maxHeight: heightOf(mostLines) } }}
  />
)

const heightOf = (lines: number) => `calc(${lines}lh + 2 * var(--input-padding-y, 0px) + 2px)`
