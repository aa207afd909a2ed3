/** The locks that are held now. Undefined if the browser has no locks, or refuses them because it may not store anything. */
const getLocks = () => navigator.locks?.query().then(({ held = [] }) => held, () => undefined)

/** Runs `work` once no other window of this browser holds the same lock. A browser without locks does not wait. */
export async function withWindowLock<T>(lockName: string, work: () => Promise<T>): Promise<T> {
  return await getLocks() ? await navigator.locks.request(lockName, work) as T : work()
}

/** Whether another window holds this lock now. Call it only while this window does not hold the lock itself. */
export async function isLockedElsewhere(lockName: string): Promise<boolean> {
  return (await getLocks() ?? []).some(({ name }) => name === lockName)
}
