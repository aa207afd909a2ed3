import type { MaybeRefOrGetter } from 'vue'
import { toValue, watch } from 'vue'

export interface ScrollTarget {
  /** An element inside the area. */
  id?: string
  top?: number
  left?: number
  smooth?: boolean
}

/** Scrolls on every call, even if the target is the same as before. */
export function scrollTo(area: HTMLElement, { id, smooth, ...position }: ScrollTarget): void {
  // Open pages share one document and may use the same ids, so only the area is searched.
  const target = id && area.querySelector(`#${CSS.escape(id)}`)
  if (target) {
    const [to, from] = [target.getBoundingClientRect(), area.getBoundingClientRect()]
    position = { top: area.scrollTop + to.top - from.top, left: area.scrollLeft + to.left - from.left }
  }
  area.scrollTo({ ...position, behavior: smooth ? 'smooth' : 'instant' })
}

/** The nearest element around this one that scrolls up and down. */
export function findScrollArea(element: HTMLElement): HTMLElement {
  const parent = element.parentElement!
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : findScrollArea(parent)
}

const NEAR = 50

const distances = {
  top: (area: HTMLElement) => area.scrollTop,
  bottom: (area: HTMLElement) => area.scrollHeight - area.clientHeight - area.scrollTop,
  left: (area: HTMLElement) => area.scrollLeft,
  right: (area: HTMLElement) => area.scrollWidth - area.clientWidth - area.scrollLeft,
}
type Edge = keyof typeof distances

/** Whether the user has scrolled to the end, or nearly. A hidden area is never at its end. */
export const isAtEnd = (area: HTMLElement) => area.clientHeight > 0 && distances.bottom(area) <= NEAR

type ScrollListeners = Partial<Record<Edge, () => void>> & { move?: (offset: { top: number, left: number }) => void }

/** Calls an edge's listener each time the user gets near that edge. When the content has grown and the bottom or the right edge is still near, its listener is called again. */
export function useScroll(area: MaybeRefOrGetter<HTMLElement | null | undefined>, listeners: ScrollListeners): void {
  watch(() => toValue(area), (element, _, onCleanup) => {
    if (element)
      onCleanup(watchScroll(element, listeners))
  }, { immediate: true, flush: 'post' })
}

function watchScroll(area: HTMLElement, { move, ...edges }: ScrollListeners): () => void {
  const isNear = (edge: Edge) => distances[edge](area) <= NEAR
  const watched = Object.keys(edges) as Edge[]
  let near = watched.filter(isNear)
  let extent = extentOf(area)

  function reportNearEdges() {
    const before = near
    near = watched.filter(isNear)
    near.filter(edge => !before.includes(edge)).forEach(edge => edges[edge]!())
  }

  function scrolled() {
    move?.({ top: area.scrollTop, left: area.scrollLeft })
    reportNearEdges()
  }

  /** Small changes, such as a spinner or a line of text, do not count as growth. */
  function resized() {
    const now = extentOf(area)
    if (now > extent + NEAR)
      near = near.filter(edge => edge === 'top' || edge === 'left')
    if (Math.abs(now - extent) > NEAR)
      extent = now
    reportNearEdges()
  }

  const sizes = new ResizeObserver(resized)
  const watchChildren = () => [...area.children].forEach(child => sizes.observe(child))
  const children = new MutationObserver(watchChildren)
  watchChildren()
  sizes.observe(area)
  children.observe(area, { childList: true })
  area.addEventListener('scroll', scrolled, { passive: true })
  return () => {
    sizes.disconnect()
    children.disconnect()
    area.removeEventListener('scroll', scrolled)
  }
}

/** How far the content reaches, even where it does not fill the area. */
function extentOf(area: HTMLElement): number {
  // Some children have no box of their own.
  const last = [...area.children].findLast(child => child.getClientRects().length)?.getBoundingClientRect()
  if (!last)
    return 0
  const areaBox = area.getBoundingClientRect()
  return last.bottom - areaBox.top + area.scrollTop + last.right - areaBox.left + area.scrollLeft
}

/** A tap on the status bar of an iPhone scrolls the top page back to its beginning. */
window.addEventListener('statusTap', () => {
  const parts = document.querySelectorAll<HTMLElement>('.page-frame:not([inert]) *')
  ;[...parts].filter(part => part.scrollTop > 0).forEach(part => scrollTo(part, { top: 0 }))
})
