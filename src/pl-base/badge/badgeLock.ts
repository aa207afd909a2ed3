/** The order that the badge is carrying out. */
let order: Promise<unknown> | undefined

export const isBadgeLocked = () => order !== undefined

export async function whenBadgeUnlocked(): Promise<void> {
  await order?.catch(() => {})
  if (order)
    await whenBadgeUnlocked()
}

/** While `run` is under way, no page disconnects the badge or connects to another one. */
export async function withBadgeLock<T>(run: () => Promise<T>): Promise<T> {
  await whenBadgeUnlocked()
  const running = order = run()
  try {
    return await running
  }
  finally {
    order = undefined
  }
}
