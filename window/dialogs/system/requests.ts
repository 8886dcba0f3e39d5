import { create } from 'zustand'
import type { DialogAnswer, DialogRequest } from '../../../shared/dialogs.ts'
import { isConnectionLost, on, onConnectionChange, send } from '../../shell.ts'

/** The dialogs that wait for an answer, oldest first. */
export const useRequests = create<DialogRequest[]>(() => [])

on('show-dialog', request => useRequests.setState(waiting => [...waiting, request], true))
on('close-dialog', remove)
// A new connection brings what still waits once more.
onConnectionChange(() => isConnectionLost() && useRequests.setState([], true))

export function answer(request: DialogRequest, value: DialogAnswer): void {
  send('dialog-answer', request.id, value)
  remove(request.id)
}

function remove(id: number): void {
  useRequests.setState(waiting => waiting.filter(request => request.id !== id), true)
}
