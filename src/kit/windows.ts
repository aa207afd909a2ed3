/** Undefined where the browser has no locks, or refuses them because it may store nothing. */
const heldLocks = () => navigator.locks?.query().then(({ held = [] }) => held, () => undefined)

/** Waits for other windows of this browser that do the same. A browser without locks, and a phone, has but one. */
export async function oneWindow<T>(deed: string, work: () => Promise<T>): Promise<T> {
  return await heldLocks() ? await navigator.locks.request(deed, work) as T : work()
}

/** Whether another window is at it. */
export async function isDoneElsewhere(deed: string): Promise<boolean> {
  return (await heldLocks() ?? []).some(({ name }) => name === deed)
}
