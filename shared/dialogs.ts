/** A dialog that the main process asks the page to show, where the system has none of its own. */
export type DialogRequest = { id: number } & (
  | { kind: 'message'; title: string; message: string; detail?: string; buttons: string[]; cancelId?: number }
  | { kind: 'open' | 'save'; title: string; folder: string; fileName?: string; filters: FileFilter[] }
)

export interface FileFilter {
  name: string
  /** Endings without the point; "*" admits every file. */
  extensions: string[]
}
