import { createQuestion } from '../question'

export const { ask, open, answer } = createQuestion<null, string | null>(() => import('./ScanScreen.vue'), null)

/** Scans a QR code with the camera of a browser, and returns its text. Rejects if the user cancels or the camera cannot be used. */
export async function scanInBrowser(): Promise<string> {
  return await ask(null) ?? Promise.reject(new Error('nothing was scanned'))
}
