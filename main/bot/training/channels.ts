import { onCall } from '../../shell/index.ts'

/** The owner trains the assistant with his files. */
export function trainingChannels(): void {
  onCall('ler-arquivo-treinamento', async (page, path, instanceId) => {
    const { readTrainingFile } = await import('./reading.ts')
    return readTrainingFile(path, instanceId, share => page.send('training-progress', path, share))
  })
  onCall('iniciar-treinamento-ia', async (_page, instanceId, text) => {
    const { addToInstructions } = await import('./instructions.ts')
    await addToInstructions(instanceId, text)
    return null
  })
}
