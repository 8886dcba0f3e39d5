/** Where the focus was last in a list. */
interface Place {
  element: Element
  list: Element
  panel: Element
  /** Which of the list's entries. */
  entry: number
  /** Which of the entry's fields and buttons, and how many there were. */
  place: number
  of: number
}

const fieldsIn = (area: Element): HTMLElement[] => [
  ...area.querySelectorAll<HTMLElement>('button:not(:disabled), input:not(:disabled), textarea:not(:disabled)'),
]

/** How long a dialog that has closed takes to give the focus back. */
const RETURN_MS = 50

/**
 * Whoever removes an entry of a list goes on with the next one, or, where none is left, with the first field of the
 * panel; where any other button goes, as the one that connects does, with the screen's heading. The browser would send
 * him back to the top of the page.
 */
export function keepFocus(): void {
  let last: Place | undefined
  let focused: Element | undefined
  document.addEventListener('focusin', ({ target }) => {
    focused = target as Element
    last = placeOf(focused) ?? last
  })
  const goOn = () => {
    if (document.activeElement !== document.body) return
    if (last && !last.element.isConnected) {
      const next = fieldAt(last)
      last = undefined
      // Nothing jumps for whoever has clicked.
      next?.focus({ preventScroll: true })
    }
    if (focused && !focused.isConnected && !document.querySelector('[aria-modal]')) {
      focused = undefined
      setTimeout(focusHeading, RETURN_MS)
    }
  }
  new MutationObserver(goOn).observe(document.body, { childList: true, subtree: true })
}

function focusHeading(): void {
  if (document.activeElement !== document.body) return
  const heading = [...document.querySelectorAll('h1')].find(title => title.checkVisibility())
  if (!heading) return
  heading.tabIndex = -1
  heading.focus({ preventScroll: true })
}

function placeOf(element: Element): Place | undefined {
  const row = element.closest('li')
  const list = row?.parentElement
  const panel = list?.closest('section, [role="dialog"]')
  if (!row || !list || !panel) return undefined
  const fields = fieldsIn(row)
  const place = fields.indexOf(element as HTMLElement)
  return { element, list, panel, entry: [...list.children].indexOf(row), place, of: fields.length }
}

function fieldAt({ list, panel, entry, place, of }: Place): HTMLElement | undefined {
  const rows = list.isConnected ? [...list.children] : []
  const row = rows[entry] ?? rows.at(-1)
  const fields = row ? fieldsIn(row) : []
  return (fields.length === of ? fields[place] : fields[0]) ?? fieldsIn(panel)[0]
}
