import type { ConnectionStatus } from '../../../shared/whatsapp.ts'
import mark from '../../ui/pexaro.svg'
import classes from './ConnectionPicture.module.css'

interface Props {
  status: ConnectionStatus
  /** Nothing comes back from the application. */
  isSilent: boolean
}

/** The shop's phone, the application, and what runs between them. */
export function ConnectionPicture({ status, isSilent }: Props) {
  return (
    <svg
      className={classes.picture}
      data-status={status}
      data-silent={isSilent || undefined}
      viewBox="0 0 280 112"
      aria-hidden="true"
    >
      <rect className={classes.phone} x="2" y="2" width="60" height="108" rx="13" />
      <path d="M25 13h14" />
      <path className={classes.question} d="M15 36h26M15 48h16" />
      <path className={classes.answer} d="M31 68h18M23 80h26" />
      <path className={classes.line} d="M84 56h98.1" />
      <image href={mark} x="204" y="18" width="76" height="76" />
    </svg>
  )
}
