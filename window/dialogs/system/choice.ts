import { useEffect, useState } from 'react'
import type { DialogRequest, Place } from '../../../shared/dialogs.ts'
import { translate } from '../../i18n/index.ts'
import { call } from '../../shell.ts'
import { answer } from './requests.ts'

export type FileRequest = Extract<DialogRequest, { kind: 'open' | 'save' }>
export type Folder = Extract<Place, { kind: 'folder' }>

/** How far the choice of a file has come: the folder on display, the file's name, and what stands against it. */
export function useFileChoice(request: FileRequest) {
  const [folder, setFolder] = useState<Folder>({ kind: 'folder', path: request.folder, entries: [] })
  const [name, setName] = useState(request.fileName ?? '')
  const [problem, setProblem] = useState('')
  const [fileToReplace, setFileToReplace] = useState('')

  function changeName(changed: string) {
    setName(changed)
    setProblem('')
    setFileToReplace('')
  }

  /** Takes a name or path as seen from the folder on display: enters a folder, chooses a file. */
  async function choose(path: string, mustExist = request.kind === 'open') {
    const place = await call('look-at-path', request.id, folder.path, path).catch(() => undefined)
    if (!place) return setProblem(translate('dialogs.unreadable'))
    if (place.kind === 'folder') {
      setFolder(place)
      // What was typed to save under survives the way through the folders.
      return changeName(request.kind === 'save' && path !== name ? name : (request.fileName ?? ''))
    }
    if (mustExist && place.kind === 'missing') return setProblem(translate('dialogs.missing'))
    if (request.kind === 'save' && place.kind === 'file' && place.path !== fileToReplace) {
      setFileToReplace(place.path)
      return setProblem(translate('dialogs.exists'))
    }
    answer(request, place.path)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: the first folder is read once
  useEffect(() => void choose('.'), [])

  return { folder, name, problem, replaces: fileToReplace !== '', changeName, choose }
}
