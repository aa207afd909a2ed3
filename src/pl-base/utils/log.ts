const SECRET = /password|pwd|token|secret|signature|psk|wifiKey|cameraKey|personalConfig|projectConfig/i

/** Returns a copy for the log, without passwords, tokens and keys, and without the fields in `also`. */
export function masked(value: unknown, also: string[] = []): unknown {
  try {
    const text = JSON.stringify(value, function (this: object, name, part) {
      // An SMS code is sent with its token; the `code` of an answer stays readable.
      const isSecret = SECRET.test(name) || also.includes(name) || (name === 'code' && 'token' in this)
      return part && isSecret ? '***' : part
    })
    return text && JSON.parse(text)
  }
  catch {
    return '[unreadable]'
  }
}

/** Only logs a failure. If the user must know of it, the caller has to show a message. */
export const logFailure = (where: string, error: unknown) => console.warn(where, error instanceof Error ? error.message : masked(error))
