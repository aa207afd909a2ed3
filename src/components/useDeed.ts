/**
 * What an owner does when told. As long as that runs it is not begun again: one tap, one deed.
 * Listeners return the promise, so that Vue hears of what fails.
 */
export function useDeed<Input extends unknown[]>(deed: () => ((...input: Input) => unknown) | undefined) {
  let isRunning = false

  return async (...input: Input): Promise<void> => {
    if (isRunning)
      return
    isRunning = true
    try {
      await deed()?.(...input)
    }
    finally {
      isRunning = false
    }
  }
}
