import { type ReactNode, useState } from 'react'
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

/** Rows beyond the edges, so that the Tab key always finds the next one. */
const SPARE = 5

/** A list of any length, of which only the part in view is drawn. */
export function VirtualList<T>({ items, label, rowHeight, rows, children }: Props<T>) {
  const [top, setTop] = useState(0)
  const first = Math.max(0, Math.min(top, items.length - rows) - SPARE)
  const drawn = items.slice(first, first + rows + 2 * SPARE)
  const below = items.length - first - drawn.length
  return (
    <div
      className={classes.viewport}
      // Half a row tells that there are more.
      style={{ maxHeight: (rows + 0.5) * rowHeight }}
      onScroll={({ currentTarget }) => setTop(Math.floor(currentTarget.scrollTop / rowHeight))}
    >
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
    </div>
  )
}
