/** The account that is always there. */
export const FIRST_INSTANCE = 'default'

/** The name that an account goes by for its owner. */
export const accountName = (instanceId: string): string => (instanceId === FIRST_INSTANCE ? 'Padrão' : instanceId)

/** Whether an account may have this name: it becomes part of a folder's name and must never lead out of it. */
export const isInstanceName = (name: string): boolean => !/[/\\\p{Cc}]/u.test(name) && name !== '.' && name !== '..'
