export { adicionarNumeroNaBlacklist } from './blacklist.ts'
export { changeSettings, findSettings, sendSettings, settingsChannels } from './channels.ts'
export { loadSettings, storedSettings } from './load.ts'
export { saveSettings } from './save.ts'
