import { readFile } from 'node:fs/promises'
import type { AiEngine } from '../../../shared/settings.ts'
import { engineNamed } from '../llm/index.ts'

/** A file on this computer that the owner trains the assistant with. */
interface TrainingFile {
  imagemPath: string
  aiSelected: AiEngine
  instanceId: string
}

/** Describes a picture. */
export async function generateImageResponseT({ imagemPath, aiSelected, instanceId }: TrainingFile): Promise<string> {
  const describe = engineNamed(aiSelected).describeImage
  if (!describe) throw new Error(`O modelo de IA '${aiSelected}' não está configurado para a transcrição de imagens`)
  const content = await read(imagemPath, 'a imagem')
  return describe({ content, instanceId })
}

/** Writes down the words of a recording. */
export async function generateAudioResponseT({ imagemPath, aiSelected, instanceId }: TrainingFile): Promise<string> {
  const transcribe = engineNamed(aiSelected).transcribe
  if (!transcribe) throw new Error(`O modelo de IA '${aiSelected}' não está configurado para transcrição`)
  const bufferAudio = await read(imagemPath, 'o arquivo')
  return transcribe({ bufferAudio, instanceId })
}

async function read(path: string, name: string): Promise<Buffer> {
  try {
    return await readFile(path)
  } catch (error) {
    throw new Error(`Não foi possível ler ${name}: ${(error as Error).message}`)
  }
}
