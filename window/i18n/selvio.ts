/** The texts on the store's notifications are those on the booking service's, with the other name in them. */
export const sayingSelvio = <T extends Record<string, string>>(texts: T): T =>
  Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, text.replaceAll('Quendra', 'Selvio')])) as T
