/**
 * The address to which a request has to be sent again. After 302 and 303 only the outcome stands there, except that
 * many hosts lead from http:// to https:// by 302.
 */
export function placeToGo({ status, headers }: Response, address: string): string | undefined {
  const place = URL.parse(headers.get('location') ?? '', address)?.href
  const isMoved = [301, 307, 308].includes(status) || (status === 302 && place === address.replace(/^http:/, 'https:'))
  return isMoved ? place : undefined
}
