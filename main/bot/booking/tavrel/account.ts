import { isRefusal } from '../../util/index.ts'
import { askService } from './client.ts'
import { decision } from './records.ts'

export async function isAccount(email: string, password: string): Promise<boolean> {
  try {
    const { success } = await askService('POST /api/user/check', { email, password }, decision)
    return Boolean(success)
  } catch (error) {
    if (isRefusal(error)) return false
    throw error
  }
}
