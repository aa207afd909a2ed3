/** The command that the badge is carrying out. */
let command: Promise<unknown> | undefined

export const isBadgeLocked = () => command !== undefined

export async function whenBadgeUnlocked(): Promise<void> {
  await command?.catch(() => {})
  if (command)
    await whenBadgeUnlocked()
}

/** While `run` is under way, no page disconnects the badge or connects to another one. */
export async function withBadgeLock<T>(run: () => Promise<T>): Promise<T> {
  await whenBadgeUnlocked()
  const running = command = run()
  try {
    return await running
  }
  finally {
    command = undefined
  }
}
