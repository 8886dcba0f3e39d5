import type { ReactNode } from 'react'
import classes from './Ring.module.css'

interface Slice {
  /** In percent. */
  share: number
  colour: string
}

/** Slices one after another from the top; what they leave over stays dark. */
export function Ring({ slices, children }: { slices: Slice[]; children: ReactNode }) {
  return (
    <div className={classes.ring}>
      <svg viewBox="0 0 100 100" aria-hidden>
        <circle />
        {slices.map(({ share, colour }, index) => {
          const before = slices.slice(0, index).reduce((sum, slice) => sum + slice.share, 0)
          const dashes = { strokeDasharray: `${share} 100`, strokeDashoffset: -before }
          return <circle key={colour} pathLength={100} stroke={colour} {...dashes} />
        })}
      </svg>
      <div>{children}</div>
    </div>
  )
}
