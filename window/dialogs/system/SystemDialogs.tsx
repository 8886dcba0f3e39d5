import { FileDialog } from './FileDialog.tsx'
import { MessageDialog } from './MessageDialog.tsx'
import { useRequests } from './requests.ts'

/** The main process's own questions to the owner, one after another, where the system has no dialogs for them. */
export function SystemDialogs() {
  const [request] = useRequests()
  if (!request) return null
  if (request.kind === 'message') return <MessageDialog key={request.id} request={request} />
  return <FileDialog key={request.id} request={request} />
}
