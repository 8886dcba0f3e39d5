/** The instance that is always there. */
export const FIRST_INSTANCE = 'default'

/** The name that an instance goes by for its owner. */
export const accountName = (instanceId: string): string => (instanceId === FIRST_INSTANCE ? 'Padrão' : instanceId)

/** Whether an instance may have this name: it becomes part of a folder's name and must never lead out of it. */
export const isInstanceName = (name: string): boolean => !/[/\\\p{Cc}]/u.test(name) && name !== '.' && name !== '..'
