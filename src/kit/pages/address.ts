/**
 * The browser's history holds a floor, and above it the top page. Jumps replace the upper entry.
 * Landing on the floor is a back press; the upper entry is laid again at once, so that no jump ever
 * waits for the browser. Beneath lies a cellar: a second press may come before that.
 */
const CELLAR = 'cellar'
const FLOOR = 'floor'
const TOP = 'top'

export const askedAddress = () => location.hash.replace(/^#/, '')

let shownAddress = ''

export function showAddress(address: string): void {
  shownAddress = address
  history.replaceState(TOP, '', `#${address}`)
}

export function watchAddress(hear: { backPress: () => void, typed: (address: string) => void }): void {
  if (history.state !== TOP)
    layFloor()
  window.addEventListener('popstate', ({ state }) => {
    if (state === CELLAR)
      history.pushState(FLOOR, '')
    if (state === CELLAR || state === FLOOR) {
      history.pushState(TOP, '', `#${shownAddress}`)
      hear.backPress()
    }
    else if (state !== TOP) {
      layFloor()
      hear.typed(askedAddress())
    }
  })
}

function layFloor(): void {
  history.replaceState(CELLAR, '')
  history.pushState(FLOOR, '')
  history.pushState(TOP, '')
}
