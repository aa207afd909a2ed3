export const TIMED_OUT = 'timeout'

/** Rejects when `work` has not ended after `ms`. The work itself goes on, but its result is ignored. */
export function withTimeout<T>(ms: number, work: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout>
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(reject, ms, { message: TIMED_OUT })
  })
  return Promise.race([work, late]).finally(() => clearTimeout(timer))
}
