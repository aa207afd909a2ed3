import { createQuestion } from '../question'

export const { ask, open, answer } = createQuestion<null, string | null>(() => import('./ScanScreen.vue'), null)

/** The text of a QR code before the camera of a browser; rejects when the user gives up, or there is no camera to use. */
export async function scanInBrowser(): Promise<string> {
  return await ask(null) ?? Promise.reject(new Error('nothing was scanned'))
}
