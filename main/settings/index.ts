export { defaultSettings } from '../../shared/defaults.ts'
export { changeSettings, findSettings, sendSettings, settingsChannels } from './channels.ts'
export { loadSettings } from './load.ts'
export { saveSettings } from './save.ts'
