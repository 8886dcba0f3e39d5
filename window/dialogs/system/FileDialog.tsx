import { Button, Modal, Text, TextInput } from '@mantine/core'
import type { FormEvent, KeyboardEvent } from 'react'
import { translateTold, useTranslate } from '../../i18n/index.ts'
import { type FileRequest, useFileChoice } from './choice.ts'
import { FolderList } from './FolderList.tsx'
import { PathLine } from './PathLine.tsx'
import { answer } from './requests.ts'
import classes from './system.module.css'

export function FileDialog({ request }: { request: FileRequest }) {
  const translate = useTranslate()
  const { folder, name, problem, replaces, changeName, choose } = useFileChoice(request)
  const cancel = () => answer(request, null)
  function submit(event: FormEvent) {
    event.preventDefault()
    void choose(name)
  }
  return (
    <Modal
      opened
      zIndex="calc(var(--mantine-z-index-modal) + 1)"
      onClose={cancel}
      title={translateTold(request.title)}
      size="lg"
      withCloseButton={false}
      closeOnClickOutside={false}
      onKeyDown={moveInList}
    >
      <div className={classes.file}>
        <PathLine key={folder.path} path={folder.path} go={path => choose(path, true)} />
        <FolderList
          folder={folder}
          select={({ name, isFolder }) => {
            if (!isFolder || request.kind === 'open') changeName(name)
          }}
          choose={choose}
        />
        <form onSubmit={submit}>
          <TextInput
            label={translate('dialogs.fileName')}
            value={name}
            onChange={event => changeName(event.currentTarget.value)}
            data-autofocus
          />
          <div className={classes.buttons}>
            <Text className={classes.problem} size="sm" role="alert">
              {problem}
            </Text>
            <Button variant="default" onClick={cancel}>
              {translate('dialogs.cancel')}
            </Button>
            <Button type="submit" disabled={!name} color={replaces ? 'red' : undefined}>
              {translate(replaces ? 'dialogs.replace' : `dialogs.${request.kind}`)}
            </Button>
          </div>
        </form>
      </div>
    </Modal>
  )
}

/** The arrow keys walk through the folder from wherever the focus is. */
function moveInList(event: KeyboardEvent<HTMLElement>) {
  const step = new Map([
    ['ArrowDown', 1],
    ['ArrowUp', -1],
  ]).get(event.key)
  if (!step) return
  event.preventDefault()
  const entries = [...event.currentTarget.querySelectorAll<HTMLElement>('li button')]
  entries[Math.max(0, entries.indexOf(document.activeElement as HTMLElement) + step)]?.focus()
}
