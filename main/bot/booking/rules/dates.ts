/** Whether a text is a day that exists, as "DD/MM/YYYY". */
export const validarData = (date: string): boolean => transformarDataEmYMD(date) !== undefined

/** A date "DD/MM/YYYY" as "YYYY-MM-DD"; undefined for what is no such day. */
export function transformarDataEmYMD(date: string): string | undefined {
  if (!/^\d{2}\/\d{2}\/\d{4}$/.test(date)) return undefined
  const day = date.split('/').reverse().join('-')
  // The 31st of April would be read as the 1st of May.
  return new Date(day).toJSON()?.startsWith(day) ? day : undefined
}

/** The first date "DD/MM/YYYY" in a text, whether or not it exists. */
export const extrairDataDaMensagem = (text: string): string | undefined => text.match(/\d{2}\/\d{2}\/\d{4}/)?.[0]

/** Whether a text is a time of day, as "HH:MM". */
export const validarHora = (text: string): boolean => /^([01]\d|2[0-3]):[0-5]\d$/.test(text)
