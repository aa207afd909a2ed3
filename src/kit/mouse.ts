const MAX_TAP_MOVE = 15
/** Over these elements, dragging the mouse selects text instead of scrolling. */
const SELECTABLE_TEXT = 'input, textarea, .select-text'

/** The nearest area around this element that scrolls sideways. The user drags it with the mouse, because a mouse wheel scrolls up and down only. */
function findSideScroller(element: HTMLElement | null): HTMLElement | null {
  if (!element || (element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX)))
    return element
  return findSideScroller(element.parentElement)
}

/** Sends touch events while the user drags the mouse. So a mouse can swipe, pull down a list to refresh it, and turn the wheels of a picker. */
export function emulateTouch(): void {
  let start: { x: number, y: number, target: HTMLElement, selects: boolean, strip: HTMLElement | null, left: number } | undefined
  let isDragged = false

  function touch(type: string, { clientX, clientY }: PointerEvent): void {
    if (start!.selects)
      return
    const finger = { identifier: 0, clientX, clientY }
    const touches = type === 'touchend' ? [] : [finger]
    const event = new Event(type, { bubbles: true, cancelable: true })
    start!.target.dispatchEvent(Object.assign(event, { touches, targetTouches: touches, changedTouches: [finger] }))
  }

  function press(event: PointerEvent): void {
    const target = event.target as HTMLElement
    if (event.pointerType !== 'mouse' || event.button || event.ctrlKey)
      return
    const selects = Boolean(target.closest(SELECTABLE_TEXT))
    const strip = selects ? null : findSideScroller(target)
    start = { x: event.clientX, y: event.clientY, target, selects, strip, left: strip?.scrollLeft ?? 0 }
    touch('touchstart', event)
  }

  function move(event: PointerEvent): void {
    if (!start)
      return
    // The user has released the button outside the window.
    if (!event.buttons)
      return lift(event)
    const { x, y, strip, left } = start
    isDragged ||= Math.hypot(event.clientX - x, event.clientY - y) > MAX_TAP_MOVE
    if (strip && isDragged) {
      strip.style.scrollSnapType = 'none'
      strip.scrollLeft = left + x - event.clientX
    }
    touch('touchmove', event)
  }

  function lift(event: PointerEvent): void {
    if (!start)
      return
    start.strip?.style.removeProperty('scroll-snap-type')
    touch('touchend', event)
    start = undefined
    // Reset only after the browser's click event, which `ignoreClickAfterDrag` must still stop.
    setTimeout(() => isDragged = false)
  }

  function ignoreClickAfterDrag(event: MouseEvent): void {
    if (!isDragged)
      return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  // Without `true`, so that `touchstart` is sent after all other listeners were called with `pointerdown`, as with a finger.
  window.addEventListener('pointerdown', press)
  window.addEventListener('pointermove', move, true)
  window.addEventListener('pointerup', lift, true)
  window.addEventListener('click', ignoreClickAfterDrag, true)
}
