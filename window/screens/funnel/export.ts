import type { FollowUpRecord } from '../../../shared/followups.ts'
import { translate } from '../../i18n/index.ts'
import { call } from '../../shell.ts'
import { toast } from '../../ui/toast.ts'

/** Puts the customers into a workbook, where the owner wants it. */
export async function exportFollowUpClients(records: readonly FollowUpRecord[]): Promise<void> {
  const data = await build(records)
  if (data === undefined) return toast.error(translate('funnel.notExported'))
  const defaultFilename = `clientes_followup_${new Date().toISOString().slice(0, 10)}.xlsx`
  try {
    const path = await call('save-excel-file', { data, defaultFilename })
    if (path) toast.success(translate('funnel.exported', { path }))
  } catch (error) {
    toast.error(translate('funnel.fileNotSaved', { error: (error as Error).message }))
  }
}

/** The library that writes workbooks is large, and loads when the first one is asked for. */
async function build(records: readonly FollowUpRecord[]): Promise<string | undefined> {
  try {
    const { workbookOf } = await import('./workbook.ts')
    return workbookOf(records)
  } catch (error) {
    console.error('Erro ao exportar para Excel:', error)
    return undefined
  }
}
