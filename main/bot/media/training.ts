import { readFile } from 'node:fs/promises'
import type { AiEngine } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import { engineNamed, isApology } from '../llm/index.ts'
import { transcriberOf } from './voice-notes.ts'

/** A file on this computer that the owner trains the assistant with. */
interface TrainingFile {
  imagemPath: string
  aiSelected: AiEngine
  instanceId: string
}

/** What a picture shows. */
export async function generateImageResponseT({ imagemPath, aiSelected, instanceId }: TrainingFile): Promise<string> {
  const describe = engineNamed(aiSelected)?.describeImage
  if (!describe) throw new Error(`O modelo de IA '${aiSelected}' não está configurado para a transcrição de imagens`)
  const content = await read(imagemPath, 'a imagem')
  return usable(await describe({ content, instanceId }))
}

/** What is said in a recording. */
export async function generateAudioResponseT({ imagemPath, aiSelected, instanceId }: TrainingFile): Promise<string> {
  const transcribe = transcriberOf(aiSelected)
  if (!transcribe) throw new Error(`O modelo de IA '${aiSelected}' não está configurado para transcrição`)
  if (engineNamed(aiSelected)?.borrowsEars && !settings.get(instanceId)?.OPENAI_KEY) {
    throw new Error(`${aiSelected}: para ler áudios, configure a OpenAI nas configurações do assistente`)
  }
  const bufferAudio = await read(imagemPath, 'o arquivo')
  return usable(await transcribe({ bufferAudio, instanceId }))
}

async function read(path: string, name: string): Promise<Buffer> {
  try {
    return await readFile(path)
  } catch (error) {
    throw new Error(`Não foi possível ler ${name}: ${(error as Error).message}`)
  }
}

/** An apology must not become part of the assistant's instructions. */
function usable(text?: string | null): string {
  if (!text?.trim() || isApology(text)) throw new Error('O modelo de IA não conseguiu ler o arquivo')
  return text
}
