import * as v from 'valibot'
import { getAuthDir, sharedMap } from '../../storage/index.ts'
import { pairingIn } from './session-files.ts'

/** The account that each pairing belongs to. */
const holders = sharedMap('pairings.json', v.string())

/**
 * Whether an account may log in with the pairing in its folder. In a copy of another account's folder it may not: the
 * two would push each other off WhatsApp for ever. A pairing that no other account goes on with is its own from now on.
 */
export function holdsPairing(instanceId: string): boolean {
  const pairing = pairingIn(getAuthDir(instanceId))
  if (!pairing) return true
  const holder = holders().get(pairing)
  if (holder === instanceId) return true
  if (holder !== undefined && pairingIn(getAuthDir(holder)) === pairing) return false
  holders().set(pairing, instanceId)
  return true
}
