interface Entry {
  /** How many entries lie before this one in the browser's history. */
  place: number
  /** The addresses of the pages beneath: they outlive a reload. */
  beneath: string[]
}

let place = 0
let shown = { address: '', beneath: [] as string[] }

const entry = () => history.state as Entry | null
export const askedAddress = () => location.hash.replace(/^#/, '')
export const askedBeneath = () => entry()?.beneath ?? []

export function showAddress(address: string, beneath: string[]): void {
  shown = { address, beneath }
  history.replaceState({ place, beneath }, '', `#${address}`)
}

/**
 * The browser's back key uses up one entry of its history, and leaves the app when there is none. So there is always
 * one entry more than there are pages, and another one for the page that this tap may open.
 */
function layEntries(): void {
  while (place < shown.beneath.length + 2)
    history.pushState({ place: ++place, beneath: shown.beneath }, '', `#${shown.address}`)
}

export function watchAddress(hear: { backPress: () => Promise<void>, typed: (address: string) => void }): void {
  place = entry()?.place ?? 0
  showAddress(askedAddress(), askedBeneath())
  // At a tap, because the browser's back key skips entries that were added without one.
  window.addEventListener('click', layEntries, true)
  window.addEventListener('popstate', async ({ state }) => {
    const former = place
    place = state?.place ?? former + 1
    if (!state)
      return hear.typed(askedAddress())
    showAddress(shown.address, shown.beneath)
    if (place >= former)
      return
    await hear.backPress()
    // This press has closed a popup. The page is still open and needs an entry for the next press, so the browser goes forward again.
    if (shown.beneath.length && place <= shown.beneath.length)
      history.forward()
  })
}
