import { sleep } from '@/utils/pace'

const STEP_MS = 50
const PATIENCE_MS = 3000
let pendingRequests = 0

/** An answer that `waitForRequests` waits for. */
export function countRequest<T>(answer: Promise<T>): Promise<T> {
  pendingRequests++
  return answer.finally(() => pendingRequests--)
}

/** Resolves when no request has been under way for a moment (uploads do not count), so that a page has ended what it does in several steps. After `PATIENCE_MS` it resolves in any case. */
export async function waitForRequests(): Promise<void> {
  const limit = performance.now() + PATIENCE_MS
  for (let quiet = 0; quiet < 2 && performance.now() < limit; quiet = pendingRequests ? 0 : quiet + 1)
    await sleep(STEP_MS)
}
