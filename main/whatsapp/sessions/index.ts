export { autoConnectInstances } from './auto-connect.ts'
export { connectionChannels } from './channels.ts'
export { connectWhatsApp, endSession } from './connection.ts'
export { cleanDirectory, pairingIn } from './session-files.ts'
