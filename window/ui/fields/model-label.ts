import { modelLabel, strengths } from '../../../shared/models.ts'
import { translate } from '../../i18n/index.ts'

/** A model's name, and what it is best at: "GPT 6 Luna (Mais Econômico)". */
export function describeModel(name: string): string {
  const strength = strengths[name]
  return strength ? `${modelLabel(name)} (${translate(`models.${strength}`)})` : modelLabel(name)
}
