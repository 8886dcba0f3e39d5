import { settings } from '../../state.ts'

/** By the window's keys and by those of older versions. */
const languages: Record<string, 'en' | 'es'> = { en: 'en', en_us: 'en', es: 'es', es_es: 'es' }

/** The language in which an instance's customers speak, as the services that hear them call it. */
export const spokenLanguage = (instanceId: string) => languages[settings.get(instanceId)!.LANG] ?? 'pt'
