export { sendSettings, settingsChannels } from './channels.ts'
export { defaultSettings } from './defaults.ts'
export { loadSettings } from './load.ts'
export { saveSettings } from './save.ts'
