import * as v from 'valibot'
import { getAuthDir, sharedMap } from '../../storage/index.ts'
import { pairingIn } from './session-files.ts'

/** The account that each pairing belongs to. */
const holders = sharedMap('pairings.json', v.string())

/**
 * Makes the pairing in an account's folder its own, unless another account goes on with it: the two would push each other
 * off WhatsApp for ever. False in such a copy of another account's folder, which may not log in.
 */
export function claimPairing(instanceId: string): boolean {
  const pairing = pairingIn(getAuthDir(instanceId))
  if (!pairing) return true
  const holder = holders().get(pairing)
  if (holder === instanceId) return true
  if (holder !== undefined && pairingIn(getAuthDir(holder)) === pairing) return false
  holders().set(pairing, instanceId)
  return true
}
