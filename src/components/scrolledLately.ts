/** For this time after scrolling, in ms, a touch is treated as more scrolling. */
const REST_MS = 1000

const scrolls = new WeakMap<EventTarget, number>()
document.addEventListener('scroll', ({ target, timeStamp }) => scrolls.set(target!, timeStamp), { capture: true, passive: true })

/** Whether the element, or an area around it, has just been scrolled. */
export function scrolledLately(element: Element | null): boolean {
  return element !== null && (performance.now() - (scrolls.get(element) ?? -REST_MS) < REST_MS || scrolledLately(element.parentElement))
}
