/*
 * Shows the pairing code of the account, if there is one, and a button that stands for scanning
 * it. The picture is not read: the scan posts the instance and the shop's number.
 */
import { Button, QRCode, Text } from '@mantine/core'
import { IconScan } from '@tabler/icons-react'
import { useState } from 'react'
import type { InstanceState } from '../demo/answers.ts'
import type { Person } from './people.ts'
import styles from './phones.module.css'
import { act } from './world.ts'

interface Props {
  instance: string
  shop: Person
  account: InstanceState
}

/** The camera of the owner's phone, pointed at the code in the application's window. */
export function Pairing({ instance, shop, account }: Props) {
  const [scanning, setScanning] = useState(false)

  async function scan() {
    setScanning(true)
    await act('/api/pair', { instance, number: shop.number })
    // Needs no finally, because act reports a failure by resolving to false. On success it
    // resolves after the answers are fetched again, so the button spins until then.
    setScanning(false)
  }

  return (
    <div className={styles.pairing}>
      <Text fw={700} size="lg">
        Conectar um aparelho
      </Text>
      <div className={styles.viewfinder} data-scanning={scanning || undefined}>
        {account.qr ? (
          <QRCode value={account.qr} size={190} />
        ) : (
          <Text size="sm" c="dimmed" ta="center" px="lg">
            Aponte para o QR code que o Pexaro mostra
          </Text>
        )}
      </div>
      <Button leftSection={<IconScan size={18} />} loading={scanning} onClick={scan} fullWidth>
        Ler o QR code
      </Button>
    </div>
  )
}
