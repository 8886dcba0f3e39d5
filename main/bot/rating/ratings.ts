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

/** Keeps a rating; its reason may follow. What the disk refuses is logged: the customer has done his part. */
export function registrarAvaliacao(
  instanceId: string,
  { numero, nota }: Pick<RatingRecord, 'numero' | 'nota'>,
): RatingRecord {
  const now = new Date()
  const rating = {
    id: String(now.getTime()),
    numero,
    nota,
    motivo: null,
    timestamp: now.toISOString(),
    data: now.toLocaleDateString('pt-BR'),
    hora: now.toLocaleTimeString('pt-BR'),
  }
  change(instanceId, ratings => [...ratings, rating])
  console.log(`⭐ Nova avaliação registrada: ${nota} estrelas de ${numero}`)
  return rating
}

export function addReason(instanceId: string, { id, numero }: RatingRecord, motivo: string): void {
  const isMeant = (rating: RatingRecord) => rating.id === id && rating.numero === numero
  change(instanceId, ratings => ratings.map(rating => (isMeant(rating) ? { ...rating, motivo } : rating)))
  console.log(`📝 Motivo recebido: ${motivo} de ${numero}`)
}

function change(instanceId: string, changed: (ratings: readonly RatingRecord[]) => RatingRecord[]): void {
  try {
    const isSaved = ratings.write(instanceId, changed(ratings.read(instanceId)), { soon: true })
    if (isSaved) console.log('✅ Avaliações salvas com sucesso')
  } catch (error) {
    console.error('❌ Erro ao salvar avaliações:', error)
  }
}
