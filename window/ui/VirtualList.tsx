import { type KeyboardEvent, type ReactNode, useState } from 'react'
import classes from './VirtualList.module.css'

interface Props<T> {
  items: T[]
  label: string
  /** In pixels, the same for every row. */
  rowHeight: number
  /** How many rows show in full. */
  rows: number
  children: (item: T) => ReactNode
}

/** Rows beyond the edges, so that the arrow keys always find the next one. */
const SPARE = 5

/** A list of any length, of which only the part in view is drawn. */
export function VirtualList<T>({ items, label, rowHeight, rows, children }: Props<T>) {
  const [top, setTop] = useState(0)
  const first = Math.max(0, Math.min(top, items.length - rows) - SPARE)
  const drawn = items.slice(first, first + rows + 2 * SPARE)
  const below = items.length - first - drawn.length
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys come from the buttons in the rows
    <div
      className={classes.viewport}
      // Half a row tells that there are more.
      style={{ maxHeight: (rows + 0.5) * rowHeight }}
      onScroll={({ currentTarget }) => setTop(Math.floor(currentTarget.scrollTop / rowHeight))}
      onKeyDown={walk}
    >
      <span tabIndex={-1} />
      <ul aria-label={label} style={{ padding: `${first * rowHeight}px 0 ${below * rowHeight}px` }}>
        {drawn.map((item, index) => (
          <li
            // biome-ignore lint/suspicious/noArrayIndexKey: when a row goes, the next one moves up to where the focus is
            key={first + index}
            aria-setsize={items.length}
            aria-posinset={first + index + 1}
            style={{ height: rowHeight }}
          >
            {children(item)}
          </li>
        ))}
      </ul>
      <span tabIndex={-1} />
    </div>
  )
}

/** The arrow keys lead from row to row and the Tab key out of the list: nobody would get past thousands of rows. */
function walk(event: KeyboardEvent<HTMLElement>): void {
  const { key, shiftKey, currentTarget: viewport } = event
  const button = event.target as HTMLButtonElement
  const row = button.closest('li')
  if (!row) return
  const buttons = buttonsOf(row)
  const place = buttons.indexOf(button)
  if (key === 'Tab' && place === (shiftKey ? 0 : buttons.length - 1)) {
    // The browser goes on from the edge of the list.
    const [above, below] = viewport.querySelectorAll<HTMLElement>(':scope > span')
    const edge = shiftKey ? above : below
    edge?.focus({ preventScroll: true })
  }
  const next = key === 'ArrowDown' ? row.nextElementSibling : key === 'ArrowUp' && row.previousElementSibling
  if (!next) return
  event.preventDefault()
  buttonsOf(next)[place]?.focus()
}

const buttonsOf = (row: Element): HTMLButtonElement[] => [...row.querySelectorAll('button')]
