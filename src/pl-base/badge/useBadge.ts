import type { Result } from './defineOperation'
import { onScopeDispose } from 'vue'
import { onUnload } from '@/kit/pages'
import { sleep } from '@/utils/pace'
import { isBadgeLocked, whenBadgeUnlocked } from './badgeLock'
import { isDone } from './defineOperation'
import * as operations from './operations'

type Operations = typeof operations
type Operation = (...input: unknown[]) => Promise<Result>

const RETRY_DELAY_MS = 1000
const notConnected: Result = { code: '-1', data: '0', msg: '工牌未连接' }

/**
 * Connects a page to a badge: call `connect`, then any of the operations. When the page or the component
 * closes, the badge is disconnected. Operations that are called later do nothing, so they cannot reach the badge of the next page.
 */
export function useBadge() {
  let isClosed = false
  let used = false

  const commands = Object.fromEntries(Object.entries(operations as unknown as Record<string, Operation>)
    .map(([name, run]) => [name, async (...input: unknown[]) => isClosed ? notConnected : run(...input)])) as unknown as Operations

  async function connect(name: string, kind = 'minglue', attempts = 1): Promise<Result> {
    used = true
    await whenBadgeUnlocked()
    const chosen = await commands.setBleEntity(kind)
    if (!isDone(chosen))
      return chosen
    for (let attempt = 1; ; attempt++) {
      const result = await commands.deviceInit(name)
      if (isDone(result) || isClosed || attempt >= attempts)
        return result
      await sleep(RETRY_DELAY_MS)
    }
  }

  const closeBLE = async () => isBadgeLocked() ? notConnected : operations.closeBLE()

  function end() {
    if (used && !isClosed)
      closeBLE()
    isClosed = true
  }
  onUnload(end)
  onScopeDispose(end)

  /** `isPageClosed`: a closed page need not show the result of an operation. */
  return { ...commands, closeBLE, connect, isPageClosed: () => isClosed }
}
