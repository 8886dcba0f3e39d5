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
 * Where the focused button goes away, the browser would send the owner back to the top of the page. In a list he goes on
 * with the next entry, or, where none is left, with the panel's first field; elsewhere with the open dialog or the
 * screen's heading.
 */
export function keepFocus(): void {
  let focused: Element | undefined
  let last: Place | undefined
  document.addEventListener('focusin', ({ target }) => {
    focused = target as Element
    last = placeOf(focused) ?? last
  })
  const isLost = () => document.activeElement === document.body && focused?.isConnected === false
  const goOn = () => {
    if (!isLost()) return
    const next = last?.panel.isConnected && !last.element.isConnected ? fieldAt(last) : topOnDisplay()
    last = undefined
    // Nothing jumps for whoever has clicked.
    next?.focus({ preventScroll: true })
  }
  new MutationObserver(() => {
    if (isLost()) setTimeout(goOn, RETURN_MS)
  }).observe(document.body, { childList: true, subtree: true })
}

/** Dialogs stand behind the screens, the uppermost one last. */
function topOnDisplay(): HTMLElement | undefined {
  const places = [...document.querySelectorAll<HTMLElement>('h1, [aria-modal]')]
  const top = places.findLast(place => place.checkVisibility())
  if (top) top.tabIndex = -1
  return top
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
