/*
 * Shows the simulated date and time, and offers buttons that move the clock forward through the
 * server. The new time comes back through the now property, not from local state.
 */
import { Button, Group, Text, Tooltip } from '@mantine/core'
import { IconPlayerTrackNext } from '@tabler/icons-react'
import { useState } from 'react'
import { dayOf, timeOf } from './time.ts'
import { act } from './world.ts'

/**
 * Each advance is sent as it stands and also serves as React key and busy marker, so the values
 * must differ.
 */
const leaps = [
  { label: '1 min', advance: '1m' },
  { label: '1 h', advance: '1h' },
  { label: '1 dia', advance: '24h' },
]

/** Shows the world's time and lets it pass. */
export function TimeMachine({ now }: { now: string }) {
  // Holds the leap under way: its button spins, and all are disabled until act resolves, whether
  // it succeeded or failed.
  const [passing, setPassing] = useState<string>()

  async function pass(advance: string) {
    setPassing(advance)
    await act('/api/clock', { advance })
    setPassing(undefined)
  }

  return (
    <Group gap="xs" wrap="nowrap">
      <Text size="sm" style={{ fontVariantNumeric: 'tabular-nums' }}>
        {dayOf(now)}, <b>{timeOf(now)}</b>
      </Text>
      <Button.Group>
        {leaps.map(({ label, advance }) => (
          <Tooltip key={advance} label={`Deixar passar ${label}`}>
            <Button
              variant="default"
              size="xs"
              loading={passing === advance}
              disabled={passing !== undefined}
              leftSection={<IconPlayerTrackNext size={14} />}
              onClick={() => pass(advance)}
            >
              {label}
            </Button>
          </Tooltip>
        ))}
      </Button.Group>
    </Group>
  )
}
