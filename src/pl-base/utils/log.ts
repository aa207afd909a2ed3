const SECRET = /password|pwd|token|secret|signature|psk|wifiKey|cameraKey|personalConfig|projectConfig/i

/** A copy fit for the log: passwords, tokens and keys are gone, and what else the caller names. */
export function masked(value: unknown, also: string[] = []): unknown {
  try {
    const text = JSON.stringify(value, (name, part) => part && (SECRET.test(name) || also.includes(name)) ? '***' : part)
    return text && JSON.parse(text)
  }
  catch {
    return '[unreadable]'
  }
}

/** Only logs a failure. If the user must know of it, the caller has to show a message. */
export const logFailure = (where: string, error: unknown) => console.warn(where, error instanceof Error ? error.message : masked(error))
