import type { ReactNode } from 'react'
import { useTranslate } from '../../i18n/index.ts'
import { CopyButton } from '../../ui/CopyButton.tsx'
import classes from './flows.module.css'

interface Props {
  title: string
  text?: string
  /** What else may stand in the body. */
  remark?: ReactNode
  body: object
}

/** A body that one can copy, folded until somebody wants to see it. */
export function Example({ title, text, remark, body }: Props) {
  const translate = useTranslate()
  const json = JSON.stringify(body, null, 2)
  return (
    <details className={classes.example}>
      <summary>
        <b>{title}</b>
        {text && <span>{text}</span>}
      </summary>
      <pre>{json}</pre>
      {remark && <div className={classes.remark}>{remark}</div>}
      <CopyButton text={json} notice={translate('flows.copied')}>
        {translate('flows.copy')}
      </CopyButton>
    </details>
  )
}
