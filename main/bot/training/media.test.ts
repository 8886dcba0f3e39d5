import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { AiEngine } from '../../../shared/settings.ts'
import { paint, voiceNote } from '../../../simulator/services/index.ts'
import { createWorld } from '../../../simulator/testing.ts'

const keys = { OPENAI_KEY: 'key', GEMINI_KEY: 'key', GROK_API_KEY: 'key' }

/** The readers, and a picture and a recording that an owner trains his assistant with. */
async function training(answer = 'Um bolo') {
  const world = await createWorld({ paired: false, settings: keys, answers: [{ kind: 'picture', answer }] })
  const { generateAudioResponseT, generateImageResponseT } = await import('./media.ts')
  const files = { picture: join(world.home, 'bolo.png'), recording: join(world.home, 'aviso.ogg') }
  await writeFile(files.picture, paint('bolo'))
  await writeFile(files.recording, voiceNote('Abrimos às nove'))
  const file = (imagemPath: string, aiSelected: string) => ({
    imagemPath,
    aiSelected: aiSelected as AiEngine,
    instanceId: 'default',
  })
  return {
    ...files,
    models: world.models,
    look: (path: string, engine: string) => generateImageResponseT(file(path, engine)),
    hear: (path: string, engine: string) => generateAudioResponseT(file(path, engine)),
  }
}

test.each(['GPT', 'GEMINI', 'GROK'])('%s reads what the owner trains the assistant with', async engine => {
  const menu = 'Bolo de cenoura: R$ 10. '.repeat(500).trim()
  const { look, hear, picture, recording, models } = await training(menu)
  expect(await look(picture, engine)).toBe(menu)
  expect(JSON.stringify(models.requests)).not.toContain('atendimento ao cliente')
  expect(await hear(recording, engine)).toBe('Abrimos às nove')
})

test('what cannot be read is refused, and no apology becomes part of the instructions', async () => {
  const { look, hear, picture, recording, models } = await training()
  await expect(look('nowhere.png', 'Ondrix')).rejects.toThrow("'Ondrix'")
  await expect(hear('nowhere.ogg', 'Ondrix')).rejects.toThrow("'Ondrix'")
  await expect(look('nowhere.png', 'GROK')).rejects.toThrow(/: ENOENT/)
  await expect(hear('nowhere.ogg', 'GPT')).rejects.toThrow(/: ENOENT/)
  models.script([{ status: 400 }])
  for (const engine of ['GPT', 'GEMINI', 'GROK']) {
    await expect(look(picture, engine)).rejects.toThrow()
    await expect(hear(recording, engine)).rejects.toThrow()
  }
})
