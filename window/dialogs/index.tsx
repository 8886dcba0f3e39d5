import { AccountsDialog } from './accounts/AccountsDialog.tsx'
import { CopySettingsDialog } from './accounts/CopySettingsDialog.tsx'
import { BackupDialog } from './backup/BackupDialog.tsx'
import { ClosedDialog } from './ClosedDialog.tsx'
import { ChangelogDialog } from './changelog/ChangelogDialog.tsx'
import { GeminiDialog } from './engines/GeminiDialog.tsx'
import { GptDialog } from './engines/GptDialog.tsx'
import { GrokDialog } from './engines/GrokDialog.tsx'
import { MissingEngineDialogs } from './engines/MissingEngineDialogs.tsx'
import { ListErrorDialogs } from './ListErrorDialogs.tsx'
import { LogDialog } from './log/LogDialog.tsx'
import { QrDialog } from './QrDialog.tsx'
import { SystemDialogs } from './system/index.ts'

export { Dialog } from './Dialog.tsx'

/** Every dialog that opens from anywhere; one that needs what its screen holds stands there. */
const dialogs = [
  QrDialog,
  GeminiDialog,
  GptDialog,
  GrokDialog,
  MissingEngineDialogs,
  AccountsDialog,
  CopySettingsDialog,
  BackupDialog,
  LogDialog,
  ChangelogDialog,
  ListErrorDialogs,
  SystemDialogs,
  ClosedDialog,
]

export const Dialogs = () => dialogs.map(Dialog => <Dialog key={Dialog.name} />)
