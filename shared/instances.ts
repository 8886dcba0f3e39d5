/** Whether an instance may have this name: it becomes part of a folder's name and must never lead out of it. */
export const isInstanceName = (name: string): boolean => !/[/\\\p{Cc}]/u.test(name) && name !== '.' && name !== '..'
