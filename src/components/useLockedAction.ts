/**
 * Runs a function that the page passes to a component. While it is still running, further taps do not start it again.
 * Event listeners have to return the promise, so that Vue can report a failure.
 */
export function useLockedAction<Input extends unknown[]>(action: () => ((...input: Input) => unknown) | undefined) {
  let isRunning = false

  return async (...input: Input): Promise<void> => {
    if (isRunning)
      return
    isRunning = true
    try {
      await action()?.(...input)
    }
    finally {
      isRunning = false
    }
  }
}
