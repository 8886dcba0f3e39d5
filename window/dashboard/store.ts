import { useNetwork } from '@mantine/hooks'
import { create } from 'zustand'
import type { InstanceSettings } from '../../shared/settings.ts'
import { type InstanceConnection, noConnection } from './connections.ts'

/** What the whole window knows; a component selects from it only what it shows. */
export interface DashboardState {
  selectedInstance: string
  instances: string[]
  connections: ReadonlyMap<string, InstanceConnection>
  /** The selected instance's settings as they last arrived. */
  settings: InstanceSettings | undefined
  qrDialogOpen: boolean
}

export const useDashboard = create<DashboardState>(() => ({
  selectedInstance: 'default',
  instances: [],
  connections: new Map(),
  settings: undefined,
  qrDialogOpen: false,
}))

/** Replaces one instance's connection record by what its present one leads to. */
export function changeConnection(
  instanceId: string,
  change: (connection: InstanceConnection) => InstanceConnection,
): void {
  useDashboard.setState(({ connections }) => ({
    connections: new Map(connections).set(instanceId, change(connections.get(instanceId) ?? noConnection)),
  }))
}

/** The selected instance's connection; "offline" is one that only waits for the computer's network. */
export function useConnection(): { phase: InstanceConnection['phase'] | 'offline'; qrCode: string | null } {
  const connection = useDashboard(state => state.connections.get(state.selectedInstance) ?? noConnection)
  const { online } = useNetwork()
  const waits = connection.phase === 'connecting' || connection.phase === 'retrying'
  return waits && !online ? { ...connection, phase: 'offline' } : connection
}
