/**
 * Where a request has yet to go: `fetch` would only look at the page there, as it should after 302 and 303, which tell
 * what came of a body. Many also lead from http:// to https:// by 302.
 */
export function placeToGo({ status, headers }: Response, address: string): string | undefined {
  const place = URL.parse(headers.get('location') ?? '', address)?.href
  const isMoved = [301, 307, 308].includes(status) || (status === 302 && place === address.replace(/^http:/, 'https:'))
  return isMoved ? place : undefined
}
