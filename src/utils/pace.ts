export const sleep = (ms = 0) => new Promise<void>(resolve => setTimeout(resolve, ms))

export const whenIdle = (work: () => void) => void (globalThis.requestIdleCallback ?? setTimeout)(work)

/** Runs `fn` at most once in `wait` ms. The last call of a burst runs when that time has passed. */
export function throttle<Args extends unknown[]>(fn: (...args: Args) => void, wait: number, { leading = true, trailing = true } = {}) {
  let lastRun = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest: Args

  function run(at: number) {
    timer = undefined
    lastRun = at
    fn(...latest)
  }

  return (...args: Args): void => {
    const now = Date.now()
    if (!lastRun && !leading)
      lastRun = now
    latest = args
    const left = wait - (now - lastRun)
    if (left <= 0 || left > wait) {
      clearTimeout(timer)
      run(now)
    }
    else if (!timer && trailing) {
      timer = setTimeout(() => run(leading ? Date.now() : 0), left)
    }
  }
}

/** Runs `fn` once a burst of calls has ended. With `immediate`, the first call runs at once, and the others are dropped. */
export function debounce<Args extends unknown[]>(fn: (...args: Args) => void, wait: number, immediate = false) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (...args: Args): void => {
    const first = timer === undefined
    clearTimeout(timer)
    timer = setTimeout(() => {
      timer = undefined
      if (!immediate)
        fn(...args)
    }, wait)
    if (immediate && first)
      fn(...args)
  }
}
