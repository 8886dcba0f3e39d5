import * as v from 'valibot'

export const trainingCalls = {
  /** The text of a file, which a model may have put into order. Rejects with words for the owner. */
  'ler-arquivo-treinamento': v.tuple([v.string(), v.string()]),
  /** Adds a text to what an account's assistant knows. Rejects where it was not stored. */
  'iniciar-treinamento-ia': v.tuple([v.string(), v.string()]),
}

export interface TrainingAnswers {
  'ler-arquivo-treinamento': string
  'iniciar-treinamento-ia': null
}

export interface TrainingNotices {
  /** How far the reading of a file has come, from 0 to 1; goes to the page that asked. */
  'training-progress': [path: string, share: number]
}
