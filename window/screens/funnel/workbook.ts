import { utils, write } from '@e965/xlsx'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import { numberOf } from '../../../shared/phone-numbers.ts'

/** Each column with its width in letters. */
const columns = { Nome: 30, Número: 18, Etapa: 8, Status: 26, Data: 20 }

/** A workbook with the sheet "Clientes", in Base64. */
export function workbookOf(records: readonly FollowUpRecord[]): string {
  const rows = records.map(record => [record.nome, numberOf(record.numero), record.etapa, record.status, record.data])
  const sheet = utils.aoa_to_sheet([Object.keys(columns), ...rows])
  sheet['!cols'] = Object.values(columns).map(wch => ({ wch }))
  return write(utils.book_new(sheet, 'Clientes'), { type: 'base64', bookType: 'xlsx', compression: true })
}
