const SECRET = /password|pwd|token|secret|signature|psk|wifiKey|cameraKey|personalConfig|projectConfig/i

/** Returns a copy for the log, without passwords, tokens and keys, and without the fields in `also`. */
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
