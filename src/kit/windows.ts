/** Waits for other windows of this browser that do the same. A browser without locks, and a phone, has but one. */
export async function oneWindow<T>(deed: string, work: () => Promise<T>): Promise<T> {
  return navigator.locks ? await navigator.locks.request(deed, work) as T : work()
}

/** Whether another window is at it. */
export async function isDoneElsewhere(deed: string): Promise<boolean> {
  const { held = [] } = await navigator.locks?.query() ?? {}
  return held.some(({ name }) => name === deed)
}
