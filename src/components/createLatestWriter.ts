import type { Unsent } from './unsent'

/** Sends one value at a time, and always the newest. If that fails, `retry` sends the value again. With `kept`, an unsent value is not lost when the app closes. */
export function createLatestWriter<T>(write: (value: T) => Promise<boolean>, kept?: Unsent<T>) {
  const before = kept?.read()
  let waiting: { value: T } | undefined = before === undefined ? undefined : { value: before }
  let running: Promise<void> | undefined

  async function run(): Promise<void> {
    while (waiting) {
      const sending = waiting
      waiting = undefined
      if (!await write(sending.value).catch(() => false)) {
        waiting ??= sending
        if (waiting === sending)
          return
      }
      else if (!waiting) {
        kept?.drop()
      }
    }
  }
  const sendPending = () => running ??= run().finally(() => running = undefined)

  return {
    save: (value: T) => {
      waiting = { value }
      kept?.keep(value)
      return sendPending()
    },
    /** Sends the last value again, if it could not be sent before. */
    retry: sendPending,
    isPending: () => Boolean(waiting || running),
  }
}
