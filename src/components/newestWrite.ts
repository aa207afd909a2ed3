import type { Unsent } from './unsent'

/** Writes one value at a time, the newest last. What was refused waits for the next try; where it is `kept`, also over a new start. */
export function newestWrite<T>(write: (value: T) => Promise<boolean>, kept?: Unsent<T>) {
  const before = kept?.read()
  let waiting: { value: T } | undefined = before === undefined ? undefined : { value: before }
  let running: Promise<void> | undefined

  async function run(): Promise<void> {
    while (waiting) {
      const own = waiting
      waiting = undefined
      if (!await write(own.value).catch(() => false)) {
        waiting ??= own
        if (waiting === own)
          return
      }
      else if (!waiting) {
        kept?.drop()
      }
    }
  }
  const go = () => running ??= run().finally(() => running = undefined)

  return {
    save: (value: T) => {
      waiting = { value }
      kept?.keep(value)
      return go()
    },
    /** Once more, if something is left. */
    retry: go,
    isPending: () => Boolean(waiting || running),
  }
}
