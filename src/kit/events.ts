import { getCurrentScope, onScopeDispose } from 'vue'

export type Stop = () => void
type Listener = (data: any) => void

const listeners = new Map<string, Set<Listener>>()

/** A subscription made in a component ends with it; others end by the function returned. */
function untilGone(stop: Stop): Stop {
  if (getCurrentScope())
    onScopeDispose(stop)
  return stop
}

/** A set of functions that are called together; how the kit offers each of its own events. */
export function createHook<Args extends unknown[] = []>() {
  const subscribed = new Set<(...args: Args) => void>()
  return {
    on(fn: (...args: Args) => void): Stop {
      const own = (...args: Args) => fn(...args)
      subscribed.add(own)
      return untilGone(() => subscribed.delete(own))
    },
    run: (...args: Args) => [...subscribed].forEach(fn => fn(...args)),
  }
}

const failed = createHook<[unknown]>()
export const onAppError = failed.on
export const reportError = failed.run

export function on<T = any>(name: string, fn: (data: T) => void): Stop {
  const own: Listener = data => fn(data)
  const named = listeners.get(name) ?? new Set()
  listeners.set(name, named.add(own))
  return untilGone(() => named.delete(own))
}

/** Listeners are called at once, in the order in which they subscribed. */
export function emit(name: string, data?: unknown): void {
  for (const listener of [...listeners.get(name) ?? []]) {
    try {
      listener(data)
    }
    catch (error) {
      console.error(`listener of "${name}"`, error)
      reportError(error)
    }
  }
}
