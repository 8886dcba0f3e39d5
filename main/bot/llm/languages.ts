import { shopLanguage } from '../../../shared/languages.ts'
import { settings } from '../../state.ts'

/** The language in which an account's customers speak, as the services that hear them call it. */
export const spokenLanguage = (instanceId: string) => shopLanguage(settings.get(instanceId)!.LANG)
