interface Entry {
  /** How many of the app's entries lie before this one in the browser's history. */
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
 * The browser's back key uses up one entry of its history, and leaves the app when there is none. So each tap adds
 * entries until there is one more than there are pages, and another one for the page that this tap may open.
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
    // After presses that have closed only popups, too few entries are left for the open pages. So the browser goes forward again.
    if (shown.beneath.length && place <= shown.beneath.length)
      history.forward()
  })
}
