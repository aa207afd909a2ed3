import { callWithAsyncErrorHandling, camelize, ErrorCodes, getCurrentInstance, toHandlerKey } from 'vue'

/**
 * Tells the owner of a component like its `emit`, and waits for what the owner does: as long as that runs,
 * the same event is not told again. One tap, one deed. Gives whether it is done: not when the owner rejects or answers false.
 */
export function useDeed<Event extends string>() {
  const instance = getCurrentInstance()!
  const running = new Set<Event>()

  return async (event: Event, ...input: unknown[]): Promise<boolean> => {
    const handlers = instance.vnode.props?.[toHandlerKey(camelize(event))]
    if (!handlers || running.has(event))
      return false
    running.add(event)
    try {
      const answers = callWithAsyncErrorHandling(handlers, instance, ErrorCodes.COMPONENT_EVENT_HANDLER, input)
      const ends = await Promise.allSettled([answers].flat())
      return ends.every(end => end.status === 'fulfilled' && end.value !== false)
    }
    finally {
      running.delete(event)
    }
  }
}
