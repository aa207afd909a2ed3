import { getCurrentScope, onScopeDispose } from 'vue'

export type Stop = () => void
type Listener = (data: any) => void

const listeners = new Map<string, Set<Listener>>()

/** A subscription made in the setup of a component ends when that component is removed. Elsewhere, call the returned function to end it. */
function stopOnDispose(stop: Stop): Stop {
  if (getCurrentScope())
    onScopeDispose(stop)
  return stop
}

/** Creates an event: `on` adds a listener, and `run` calls all listeners. */
export function createEventHook<Args extends unknown[] = []>() {
  const subscribed = new Set<(...args: Args) => void>()
  return {
    on(fn: (...args: Args) => void): Stop {
      const listener = (...args: Args) => fn(...args)
      subscribed.add(listener)
      return stopOnDispose(() => subscribed.delete(listener))
    },
    run: (...args: Args) => [...subscribed].forEach(fn => fn(...args)),
  }
}

const appError = createEventHook<[unknown]>()
export const onAppError = appError.on
export const reportError = appError.run

export function on<T = any>(name: string, fn: (data: T) => void): Stop {
  const listener: Listener = data => fn(data)
  const named = listeners.get(name) ?? new Set()
  listeners.set(name, named.add(listener))
  return stopOnDispose(() => named.delete(listener))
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
