import { Button, Modal, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import type { DialogRequest } from '../../../shared/dialogs.ts'
import { translateTold, useTranslate } from '../../i18n/index.ts'
import { answer } from './requests.ts'
import classes from './system.module.css'

const emailRegex = /^[^\s@]+@[^\s@]+\.[^\s@]+$/

export function InputDialog({ request }: { request: Extract<DialogRequest, { kind: 'input' }> }) {
  const translate = useTranslate()
  const { title, label, placeholder, inputType, width, height } = request
  const [value, setValue] = useState('')
  const [problem, setProblem] = useState('')
  const cancel = () => answer(request, null)
  function submit(event: FormEvent) {
    event.preventDefault()
    if (inputType === 'email' && !emailRegex.test(value)) setProblem(translate('dialogs.notAnEmail'))
    else if (!value) setProblem(translate('dialogs.empty'))
    else answer(request, value)
  }
  return (
    <Modal
      opened
      zIndex="calc(var(--mantine-z-index-modal) + 1)"
      onClose={cancel}
      title={translateTold(title)}
      size={width}
      styles={{ content: { height } }}
      classNames={{ content: classes.value, body: classes.fill }}
      withCloseButton={false}
      closeOnClickOutside={false}
    >
      <form className={classes.fill} onSubmit={submit} noValidate>
        <TextInput
          type={inputType}
          label={translateTold(label)}
          placeholder={translateTold(placeholder)}
          value={value}
          error={problem}
          onChange={event => {
            setValue(event.currentTarget.value)
            setProblem('')
          }}
          data-autofocus
        />
        <div className={classes.buttons}>
          <Button variant="default" className={classes.cancel} onClick={cancel}>
            {translate('dialogs.cancel')}
          </Button>
          <Button type="submit">{translate('dialogs.confirm')}</Button>
        </div>
      </form>
    </Modal>
  )
}
