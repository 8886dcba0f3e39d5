import { accountName, FIRST_INSTANCE } from '../../../../shared/instances.ts'
import { settings } from '../../../state.ts'
import { linkedAccounts } from './link.ts'
import { type PageTexts, textsIn } from './page-texts.ts'

/** The outcome of the owner's last step. */
export type News = 'linked' | 'removed' | 'noCalendar' | 'refused' | 'failed'

/** The linked Google accounts, each with its button, and the way to Google. */
export function accountsPage(instanceId: string, news?: News): string {
  const record = settings.get(instanceId)!
  const texts = textsIn(record.LANG)
  const accounts = linkedAccounts(record).map(({ email }) => escaped(email))
  const items = accounts.map(
    email =>
      `<li>${email} <form method="post"><button name="email" value="${email}">${texts.remove}</button></form></li>`,
  )
  return page(
    texts,
    `<small>Pexaro · ${escaped(accountName(instanceId))}</small>
    <h1>${texts.title}</h1>
    ${news ? `<p class="news" role="status">${texts[news]}</p>` : ''}
    <p>${texts.purpose}</p>
    <ul>${items.join('') || `<li>${texts.none}</li>`}</ul>
    <a href="?google">${texts.link}</a>
    <small>${texts.hint}</small>`,
  )
}

export function endedPage(): string {
  const texts = textsIn(settings.get(FIRST_INSTANCE)!.LANG)
  return page(texts, `<h1>${texts.title}</h1><p>${texts.ended}</p>`)
}

/** In the colours of the window. */
const page = ({ title, language }: PageTexts, content: string) => `<!doctype html>
<html lang="${language}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title} – Pexaro</title>
<style>
  :root { color-scheme: dark; font: 16px/1.5 system-ui, sans-serif; color: #f1f1ee; background: #121212 }
  body { display: grid; gap: 24px; max-width: 480px; margin: 12vh auto; padding: 0 24px }
  h1, p, ul { margin: 0; padding: 0 }
  small { color: #a0a09b }
  ul { list-style: none; border: 1px solid #2c2c2a; border-radius: 16px }
  li { display: flex; justify-content: space-between; gap: 16px; padding: 12px 20px; overflow-wrap: anywhere }
  li + li { border-top: 1px solid #2c2c2a }
  button { border: 0; font: inherit; color: #c9c9c4; background: none; cursor: pointer }
  button:hover { text-decoration: underline }
  a { padding: 8px; border-radius: 8px; font-weight: 600; text-align: center; text-decoration: none; color: #000; background: #c5f277 }
  .news { padding: 12px 20px; border-radius: 16px; background: #1f1f1e }
</style>
${content}`

const escaped = (text: string): string => text.replace(/[&<>"]/g, letter => `&#${letter.charCodeAt(0)};`)
