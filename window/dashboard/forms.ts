import { isSameRecord } from '../../shared/merge.ts'
import { confirm } from '../dialogs/system/index.ts'
import { type TextKey, translate } from '../i18n/index.ts'
import { type DashboardState, type Form, useDashboard } from './store.ts'

/**
 * A form whose content goes elsewhere once it is complete. What is written belongs to the account that was on display
 * and waits for it; nothing takes its place without a question.
 */
export interface FormKind<T extends object> {
  /** By which the owner finds it: the name of its screen. */
  label: TextKey
  empty: T
}

const selected = (): string => useDashboard.getState().selectedInstance

const formIn = ({ forms }: DashboardState, label: TextKey, instanceId = selected()) =>
  forms.find(form => form.label === label && form.instanceId === instanceId)

/** What stands in a form of the account on display. */
export const useForm = <T extends object>({ label, empty }: FormKind<T>): T =>
  useDashboard(state => formIn(state, label, state.selectedInstance)?.written ?? empty) as T

export const writtenIn = <T extends object>({ label, empty }: FormKind<T>, instanceId: string): T =>
  (formIn(useDashboard.getState(), label, instanceId)?.written ?? empty) as T

export function changeForm<T extends object>(kind: FormKind<T>, changes: Partial<T>, instanceId = selected()): void {
  const { label, empty } = kind
  const { begun, written } = formIn(useDashboard.getState(), label, instanceId) ?? { begun: empty, written: empty }
  replaceForm(label, instanceId, { begun, written: { ...written, ...changes } })
}

/** Takes a record into a form to be edited, unless the owner would rather go on with what he has written there. */
export async function editInForm<T extends object>({ label }: FormKind<T>, record: T): Promise<boolean> {
  const instanceId = selected()
  const mayReplace = await mayDiscard(label)
  if (mayReplace) replaceForm(label, instanceId, { begun: record, written: record })
  return mayReplace
}

/** Whether nothing is lost with what stands in a form, or its owner gives it up. */
export async function mayDiscard(label: TextKey): Promise<boolean> {
  const form = formIn(useDashboard.getState(), label)
  if (!form || !isUnfinished(form)) return true
  return confirm(translate('engines.discardQuestion'), translate('engines.discard'), translate('engines.keepEditing'))
}

/** Empties a form. */
export const endForm = ({ label }: Pick<FormKind<object>, 'label'>, instanceId = selected()): void =>
  replaceForm(label, instanceId)

function replaceForm(label: TextKey, instanceId: string, content?: Pick<Form, 'begun' | 'written'>): void {
  useDashboard.setState(({ forms }) => {
    const others = forms.filter(form => form.label !== label || form.instanceId !== instanceId)
    return { forms: content ? [...others, { label, instanceId, ...content }] : others }
  })
}

const isUnfinished = ({ begun, written }: Form): boolean => !isSameRecord(begun, written)

/** What has been begun and handed in nowhere yet, in all accounts or in one. */
export const unfinishedForms = ({ forms }: DashboardState, instanceId?: string): Form[] =>
  forms.filter(form => (instanceId ?? form.instanceId) === form.instanceId && isUnfinished(form))
