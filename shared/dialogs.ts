/** What the main process asks the person at the computer. */
export type Dialog = MessageDialog | FileDialog

export interface MessageDialog {
  kind: 'message'
  type: 'info' | 'warning' | 'error'
  title: string
  message: string
  detail?: string
  buttons: [string] | [string, string]
  defaultId: number
  /** The button that Escape and closing the dialog stand for. */
  cancelId: number
}

export interface FileDialog {
  kind: 'open' | 'save'
  title: string
  folder: string
  fileName?: string
  filters: FileFilter[]
}

export interface FileFilter {
  name: string
  /** Endings without the point; "*" admits every file. */
  extensions: string[]
}

/** Asks for one value; only the page has such a dialog. */
export interface InputDialog {
  kind: 'input'
  title: string
  label: string
  placeholder: string
  /** The type of the field; what is typed into an "email" must look like one. */
  inputType: 'text' | 'email' | 'password'
  /** The size in pixels, where the window has so much room. */
  width: number
  height: number
}

/** What came of letting the owner pick a file for the assistant; null when he picked none. */
export type PickOutcome =
  | { error: false; path: string }
  | { error: true; message: 'FILE_SIZE_EXCEEDED'; size: string }
  | { error: true; message: 'FILE_READ_ERROR' }
  | null

/** The number of the chosen button, the path of the chosen file or the typed value; null where there is none. */
export type DialogAnswer = number | string | null

/** A dialog that the page shows, where the system has none of its own. */
export type DialogRequest = (Dialog | InputDialog) & { id: number }

/** What a file dialog of the page finds at a path. */
export type Place = { path: string } & (
  | { kind: 'folder'; entries: { name: string; isFolder: boolean }[] }
  | { kind: 'file' | 'missing' }
)
