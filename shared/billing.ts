import * as v from 'valibot'

export const billingMessages = {
  /** Asks the billing service whether it takes an account's key; a refusal shows in the account's news. */
  'check-billing': v.tuple([v.object({ instanceId: v.string(), key: v.string() })]),
}
