import type { InstanceSettings } from '../../shared/settings.ts'
import { call } from '../shell.ts'

/** Deletes the files that only removed follow-up steps have sent. Until the owner saves, he may change his mind. */
export function deleteUnusedFiles(before: InstanceSettings, saved: InstanceSettings, instanceId: string): void {
  const used = filesOf(saved)
  for (const file of new Set(filesOf(before))) {
    if (used.includes(file)) continue
    call('excluir-arquivo-followUp', file, instanceId).catch(error => {
      console.error('Erro ao processar a exclusão do arquivo:', error)
    })
  }
}

const filesOf = ({ TABEL_FOLLOW_UP: steps }: InstanceSettings): string[] =>
  steps.map(({ midia }) => midia).filter(Boolean)
