export {
  accountName,
  addInstance,
  chooseInstance,
  copySettingsFrom,
  deleteInstance,
  forgetSettings,
  isRemovable,
  renameInstance,
  selectInstance,
} from './accounts.ts'
export type { ConnectionPhase } from './connections.ts'
export {
  changeSettings,
  currentSettings,
  hasUnsavedEdits,
  isUnsaved,
  saveSettingsDraft,
  setInterfaceLanguage,
  updateDraftField,
  useSetting,
  useSettings,
} from './drafts.ts'
export { type DurationUnit, durationParts, durationUnits } from './durations.ts'
export { type ChatEngine, chatEngines, hasEngine, isChatEngine, isSetUp } from './engines.ts'
export {
  closeDialog,
  type DialogName,
  openDialog,
  type ScreenId,
  showScreen,
  useConnection,
  useDashboard,
} from './store.ts'
export { connectWhatsApp, disconnectWhatsApp, startDashboard } from './wiring.ts'
