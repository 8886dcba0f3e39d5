import { shopLanguage } from '../../../shared/languages.ts'
import { settings } from '../../state.ts'

/** The language in which an account's customers speak, as the services that hear them call it. */
export const spokenLanguage = (instanceId: string) => shopLanguage(settings.get(instanceId)!.LANG)

/** Makes the function that gives an account its texts. */
export const byLanguage =
  <Texts>(texts: Record<ReturnType<typeof shopLanguage>, Texts>) =>
  (instanceId: string): Texts =>
    texts[spokenLanguage(instanceId)]
