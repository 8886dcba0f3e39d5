import { useFocusReturn } from '@mantine/hooks'
import { FileDialog } from './FileDialog.tsx'
import { InputDialog } from './InputDialog.tsx'
import { MessageDialog } from './MessageDialog.tsx'
import { useRequests } from './requests.ts'

/** Questions to the owner, one after another: the page's, and the main process's where the system has no dialogs. */
export function SystemDialogs() {
  const [request] = useRequests()
  // A dialog that is gone with its answer cannot give the focus back.
  useFocusReturn({ opened: request !== undefined })
  if (!request) return null
  if (request.kind === 'message') return <MessageDialog key={request.id} request={request} />
  if (request.kind === 'input') return <InputDialog key={request.id} request={request} />
  return <FileDialog key={request.id} request={request} />
}
