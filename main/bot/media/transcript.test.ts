import { expect, test } from 'vitest'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { transcriptOf } from './transcript.ts'

test('a conversation is told line by line, also where somebody sent no words', () => {
  const contents: WaMessage['message'][] = [
    { conversation: 'Quero um bolo' },
    { ephemeralMessage: { message: { imageMessage: { caption: 'assim' } } } },
    { imageMessage: { caption: '' } },
    { audioMessage: { ptt: true } },
    { stickerMessage: {} },
  ]
  expect(transcriptOf(contents.map(message => ({ key: {}, message })))).toEqual([
    'Quero um bolo',
    'assim',
    '[imagem]',
    '[áudio]',
    '[mensagem]',
  ])
})
