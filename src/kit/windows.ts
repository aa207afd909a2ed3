/** Undefined where the browser has no locks, or refuses them because it may store nothing. */
const heldLocks = () => navigator.locks?.query().then(({ held = [] }) => held, () => undefined)

/** Runs `work` once no other window of this browser is doing the same. A browser without locks does not wait. */
export async function oneWindow<T>(deed: string, work: () => Promise<T>): Promise<T> {
  return await heldLocks() ? await navigator.locks.request(deed, work) as T : work()
}

/** Whether another window is doing this now. */
export async function isDoneElsewhere(deed: string): Promise<boolean> {
  return (await heldLocks() ?? []).some(({ name }) => name === deed)
}
