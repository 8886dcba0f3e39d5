import type { Page } from './channels.ts'

/** What each page has of something that accounts keep: what it last got, or saved. */
export class PageCopies<T> {
  readonly #copies = new WeakMap<Page, Map<string, T | undefined>>()

  #of(page: Page): Map<string, T | undefined> {
    const known = this.#copies.get(page) ?? new Map<string, T | undefined>()
    this.#copies.set(page, known)
    return known
  }

  get(page: Page, instanceId: string): T | undefined {
    return this.#of(page).get(instanceId)
  }

  /** The accounts whose copies the page has, or is to get. */
  accountsOf(page: Page): string[] {
    return [...this.#of(page).keys()]
  }

  /** The page has saved it. */
  set(page: Page, instanceId: string, copy: T): void {
    this.#of(page).set(instanceId, copy)
  }

  /** It has just been sent to the page, which knows it as soon as it has got it. */
  sent(page: Page, instanceId: string, copy: T): void {
    this.#of(page).set(instanceId, this.get(page, instanceId))
    page.whenHeard(() => this.set(page, instanceId, copy))
  }
}
