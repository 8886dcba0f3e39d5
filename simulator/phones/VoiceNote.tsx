/*
 * Plays a recording with a button and a progress bar, and prints the words below if there are
 * some. The audio element leads and the state follows its events.
 */
import { ActionIcon } from '@mantine/core'
import { IconPlayerPauseFilled, IconPlayerPlayFilled } from '@tabler/icons-react'
import { useRef, useState } from 'react'
import styles from './phones.module.css'

/** In this world voices hum: what they say stands beside the sound. */
export function VoiceNote({ source, words }: { source: string; words?: string }) {
  const audio = useRef<HTMLAudioElement>(null)
  const [playing, setPlaying] = useState(false)
  // A share from 0 to 1, the default range of progress: one second of two gives 0.5. Before the
  // duration is known it is NaN, and the divisor becomes 1.
  const [played, setPlayed] = useState(0)
  // Leaves playing alone; the play and pause events set it, also when the sound ends by itself.
  const toggle = () => (playing ? audio.current?.pause() : audio.current?.play())
  return (
    <>
      <div className={styles.voiceNote}>
        <ActionIcon radius="xl" aria-label={playing ? 'Pausar' : 'Ouvir o áudio'} onClick={toggle}>
          {playing ? <IconPlayerPauseFilled size={16} /> : <IconPlayerPlayFilled size={16} />}
        </ActionIcon>
        <progress value={played} />
        {/* biome-ignore lint/a11y/useMediaCaption: a voice note has none */}
        <audio
          ref={audio}
          src={source}
          onPlay={() => setPlaying(true)}
          onPause={() => setPlaying(false)}
          onTimeUpdate={({ currentTarget: { currentTime, duration } }) => setPlayed(currentTime / (duration || 1))}
        />
      </div>
      {words && <p className={styles.spoken}>{words}</p>}
    </>
  )
}
