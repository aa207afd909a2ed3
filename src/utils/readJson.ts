/** Reads JSON text, for example from a message; gives an empty object if it cannot be read. Null values are left out, so that defaults apply. */
export function readJson<T extends object>(text = ''): Partial<T> {
  try {
    return JSON.parse(text || '{}', (_, value) => value ?? undefined) ?? {}
  }
  catch {
    return {}
  }
}
