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

/** The selected instance's connection; "offline" while nothing but the computer's network is missing. */
export function useConnection(): InstanceConnection {
  const connection = useDashboard(state => state.connections.get(state.selectedInstance) ?? noConnection)
  const { online } = useNetwork()
  const isUnderWay = ['connecting', 'finishing', 'retrying'].includes(connection.phase)
  return isUnderWay && !online ? { ...connection, phase: 'offline' } : connection
}
