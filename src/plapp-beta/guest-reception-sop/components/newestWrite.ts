/** Writes one value at a time, the newest last. What was refused waits for the next try. */
export function newestWrite<T>(write: (value: T) => Promise<boolean>) {
  let waiting: { value: T } | undefined
  let running: Promise<void> | undefined

  async function run(): Promise<void> {
    while (waiting) {
      const own = waiting
      waiting = undefined
      if (await write(own.value).catch(() => false))
        continue
      waiting ??= own
      if (waiting === own)
        return
    }
  }
  const go = () => running ??= run().finally(() => running = undefined)

  return {
    save: (value: T) => {
      waiting = { value }
      return go()
    },
    /** Once more, if something is left. */
    retry: go,
    isPending: () => Boolean(waiting || running),
  }
}
