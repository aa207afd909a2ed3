export const TIMED_OUT = 'timeout'

/** Rejects when `work` has not ended by then; it goes on unheard. */
export function within<T>(ms: number, work: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout>
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(reject, ms, { message: TIMED_OUT })
  })
  return Promise.race([work, late]).finally(() => clearTimeout(timer))
}
