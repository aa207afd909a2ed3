interface Entry {
  /** How many of the app's entries lie before this one in the browser's history. */
  historyIndex: number
  /** The addresses of the pages below, so that they can open again after a reload. */
  beneath: string[]
}

let historyIndex = 0
let current = { address: '', beneath: [] as string[] }

const entry = () => history.state as Entry | null
export const getBrowserAddress = () => location.hash.replace(/^#/, '')
export const getAddressesBeneath = () => entry()?.beneath ?? []

export function showAddress(address: string, beneath: string[]): void {
  current = { address, beneath }
  history.replaceState({ historyIndex, beneath }, '', `#${address}`)
}

/**
 * Each press of the browser's back key uses up one history entry, and leaves the app when there is none left. So the app
 * keeps an entry for each open page and a spare one. Each tap adds what is missing, and an entry for the page that it may open.
 */
function addHistoryEntries(): void {
  while (historyIndex < current.beneath.length + 2)
    history.pushState({ historyIndex: ++historyIndex, beneath: current.beneath }, '', `#${current.address}`)
}

export function watchAddress(listeners: { onBack: () => Promise<void>, onTyped: (address: string) => void }): void {
  historyIndex = entry()?.historyIndex ?? 0
  showAddress(getBrowserAddress(), getAddressesBeneath())
  // At a tap, because the browser's back key skips entries that were added without a tap.
  window.addEventListener('click', addHistoryEntries, true)
  window.addEventListener('popstate', async ({ state }) => {
    const former = historyIndex
    historyIndex = state?.historyIndex ?? former + 1
    if (!state)
      return listeners.onTyped(getBrowserAddress())
    showAddress(current.address, current.beneath)
    if (historyIndex >= former)
      return
    await listeners.onBack()
    // The back key uses up an entry even if it closes only a popup. If too few entries are left for the open pages, the browser goes forward again.
    if (current.beneath.length && historyIndex <= current.beneath.length)
      history.forward()
  })
}
