import { isRatingRecord, type RatingRecord } from '../../../shared/ratings.ts'
import { getAvaliacoesFilePath, listFile } from '../../storage/index.ts'

const ratings = listFile(getAvaliacoesFilePath, item => (isRatingRecord(item) ? item : undefined))

/** An account's ratings, oldest first; none where they cannot be read. */
export function carregarAvaliacoes(instanceId: string): readonly RatingRecord[] {
  try {
    return ratings.read(instanceId)
  } catch (error) {
    console.error('Erro ao carregar avaliações:', error)
    return []
  }
}

/** Keeps a rating. What the disk refuses is logged: the customer has done his part. */
export function registrarAvaliacao(
  instanceId: string,
  { numero, nota, motivo }: Pick<RatingRecord, 'numero' | 'nota' | 'motivo'>,
): RatingRecord {
  const now = new Date()
  const rating = {
    id: String(now.getTime()),
    numero,
    nota,
    motivo: motivo || null,
    timestamp: now.toISOString(),
    data: now.toLocaleDateString('pt-BR'),
    hora: now.toLocaleTimeString('pt-BR'),
  }
  try {
    if (ratings.write(instanceId, [...ratings.read(instanceId), rating])) {
      console.log('✅ Avaliações salvas com sucesso')
    }
  } catch (error) {
    console.error('❌ Erro ao salvar avaliações:', error)
  }
  console.log(`⭐ Nova avaliação registrada: ${nota} estrelas de ${numero}`)
  return rating
}
