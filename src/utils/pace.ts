export const sleep = (ms = 0) => new Promise<void>(resolve => setTimeout(resolve, ms))

export const whenIdle = (work: () => void) => void (globalThis.requestIdleCallback ?? setTimeout)(work)

/** At most one run in `wait` ms; the last call of a burst runs when its time has come. */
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

/** Runs once a burst of calls has ended; with `immediate` its first call runs and the others are dropped. */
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
