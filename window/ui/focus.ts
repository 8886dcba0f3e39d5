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

/**
 * Whoever removes an entry of a list goes on with the next one, or, where none is left, with the first field of the
 * panel: the browser would send him back to the top of the page.
 */
export function keepFocus(): void {
  let last: Place | undefined
  document.addEventListener('focusin', ({ target }) => {
    last = placeOf(target as Element) ?? last
  })
  const goOn = () => {
    if (!last || last.element.isConnected || document.activeElement !== document.body) return
    const next = fieldAt(last)
    last = undefined
    // Nothing jumps for whoever has clicked.
    next?.focus({ preventScroll: true })
  }
  new MutationObserver(goOn).observe(document.body, { childList: true, subtree: true })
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
