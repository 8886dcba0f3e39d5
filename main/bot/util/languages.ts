import { shopLanguage } from '../../../shared/languages.ts'
import { settings } from '../../state.ts'

/** The language in which an account's customers speak, as the services that hear them call it. */
export const spokenLanguage = (instanceId: string) => shopLanguage(settings.get(instanceId)!.LANG)

/** Makes the function that gives an account its texts; those of a language are there by its name. */
export const byLanguage = <Texts>(texts: { pt: Texts; en: NoInfer<Texts>; es: NoInfer<Texts> }) =>
  Object.assign((instanceId: string): Texts => texts[spokenLanguage(instanceId)], texts)
