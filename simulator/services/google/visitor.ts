/** What somebody does on the consent page. */
export interface Choice {
  email: string
  /** Whether the calendar's box is ticked; it is, unless this is false. */
  calendar?: boolean
  /** Leaves by the other button. */
  refuses?: boolean
}

/** Opens the consent page as a browser does and answers it; resolves to the page that comes after it. */
export async function consents(address: string, { email, calendar = true, refuses }: Choice): Promise<Response> {
  const page = await fetch(address)
  if (!page.ok) throw new Error(`Google does not ask: ${await page.text()}`)
  const form = { email, answer: refuses ? 'deny' : 'allow', ...(calendar && { calendar: 'on' }) }
  return fetch(address, { method: 'POST', body: new URLSearchParams(form) })
}
