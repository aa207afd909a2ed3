/** Undefined where the browser has no locks, or refuses them because it may store nothing. */
const getLocks = () => navigator.locks?.query().then(({ held = [] }) => held, () => undefined)

/** Runs `work` once no other window of this browser is doing the same. A browser without locks does not wait. */
export async function withWindowLock<T>(lockName: string, work: () => Promise<T>): Promise<T> {
  return await getLocks() ? await navigator.locks.request(lockName, work) as T : work()
}

/** Whether another window is doing this now. */
export async function isLockedElsewhere(lockName: string): Promise<boolean> {
  return (await getLocks() ?? []).some(({ name }) => name === lockName)
}
