interface Entry {
  /** How many lie beneath it. */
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

/** The browser's back key goes down by one entry, so there are always more of them than pages: one more for what a tap opens. */
function layEntries(): void {
  while (place < shown.beneath.length + 2)
    history.pushState({ place: ++place, beneath: shown.beneath }, '', `#${shown.address}`)
}

export function watchAddress(hear: { backPress: () => Promise<void>, typed: (address: string) => void }): void {
  place = entry()?.place ?? 0
  showAddress(askedAddress(), askedBeneath())
  // Browsers pass over entries that were laid without a tap.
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
    // What lay over a page has closed, and the page needs a press as well.
    if (shown.beneath.length && place <= shown.beneath.length)
      history.forward()
  })
}
