import { sleep } from '@/utils/pace'

const STEP_MS = 50
const PATIENCE_MS = 3000
let pendingRequests = 0

/** Makes `waitForRequests` wait for this answer. */
export function countRequest<T>(answer: Promise<T>): Promise<T> {
  pendingRequests++
  return answer.finally(() => pendingRequests--)
}

/** Resolves when no request has been under way for a moment. It waits for that moment because a page may send its next request only after the last answer. Uploads do not count. After `PATIENCE_MS`, it resolves in any case. */
export async function waitForRequests(): Promise<void> {
  const limit = performance.now() + PATIENCE_MS
  for (let quiet = 0; quiet < 2 && performance.now() < limit; quiet = pendingRequests ? 0 : quiet + 1)
    await sleep(STEP_MS)
}
