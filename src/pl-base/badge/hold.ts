/** The order that the badge is carrying out. */
let order: Promise<unknown> | undefined

export const isHeld = () => order !== undefined

export async function whenFree(): Promise<void> {
  await order?.catch(() => {})
  if (order)
    await whenFree()
}

/** While `run` is under way, no page disconnects the badge or connects to another one. */
export async function hold<T>(run: () => Promise<T>): Promise<T> {
  await whenFree()
  const own = order = run()
  try {
    return await own
  }
  finally {
    order = undefined
  }
}
