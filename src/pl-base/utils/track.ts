type Fields = Record<string, unknown>

/** Sent with every report from now on. */
export function updateCustomFields(_fields: Fields): void {}

/** A report of the app's own; it never delays or fails what the user does. */
export async function customReport(_eventType: string, _fields: Fields): Promise<void> {}
