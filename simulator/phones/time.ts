/**
 * Formats instants in Brazilian Portuguese and São Paulo time, whatever the browser's zone; an
 * unparsable one throws a RangeError.
 */
const zone = 'America/Sao_Paulo'
const clock = new Intl.DateTimeFormat('pt-BR', { hour: '2-digit', minute: '2-digit', timeZone: zone })
const day = new Intl.DateTimeFormat('pt-BR', { weekday: 'short', day: 'numeric', month: 'long', timeZone: zone })

export const timeOf = (at: string): string => clock.format(new Date(at))
export const dayOf = (at: string): string => day.format(new Date(at))
