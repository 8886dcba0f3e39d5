export { adicionarNumeroNaBlacklist } from './blacklist.ts'
export { sendSettings, settingsChannels } from './channels.ts'
export { findSettings, loadSettings, storedSettings } from './load.ts'
export { changeSettings, isStored, saveSettings } from './save.ts'
