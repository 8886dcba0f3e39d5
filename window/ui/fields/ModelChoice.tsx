import type { ComponentProps } from 'react'
import { hasEnded, models } from '../../../shared/models.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Choice } from './Choice.tsx'
import { describeModel } from './model-label.ts'

interface Props extends Omit<ComponentProps<typeof Choice>, 'options'> {
  engine: keyof typeof models
}

/** The models that an engine's service has, those that its maker recommends today first, and the one that is set. */
export function ModelChoice({ engine, ...choice }: Props) {
  const translate = useTranslate()
  const { current, older } = models[engine]
  const served = Object.keys(older).filter(name => !hasEnded(name) || name === choice.value)
  const options = [
    { group: translate('engines.currentModels'), items: current.map(asOption) },
    { group: translate('engines.olderModels'), items: served.map(asOption) },
  ]
  return <Choice {...choice} options={options} />
}

const asOption = (name: string) => ({ value: name, label: describeModel(name) })
