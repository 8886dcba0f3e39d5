import { Anchor } from '@mantine/core'
import { send } from '../shell.ts'

/** A page of the web, which opens in the owner's own browser. */
export const WebLink = ({ address }: { address: string }) => (
  <Anchor component="button" type="button" inherit onClick={() => send('open-link', address)}>
    {address.replace('https://', '')}
  </Anchor>
)
