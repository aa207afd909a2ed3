import { callWithAsyncErrorHandling, camelize, ErrorCodes, getCurrentInstance, toHandlerKey } from 'vue'

/**
 * Tells the owner of a component like its `emit`, and waits for what the owner does: as long as that runs,
 * the same event is not told again. One tap, one deed. The promise ends with the owner's, however that ends.
 */
export function useDeed<Event extends string>() {
  const instance = getCurrentInstance()!
  const running = new Set<Event>()

  return async (event: Event, ...input: unknown[]): Promise<void> => {
    const handlers = instance.vnode.props?.[toHandlerKey(camelize(event))]
    if (!handlers || running.has(event))
      return
    running.add(event)
    try {
      await Promise.allSettled([callWithAsyncErrorHandling(handlers, instance, ErrorCodes.COMPONENT_EVENT_HANDLER, input)].flat())
    }
    finally {
      running.delete(event)
    }
  }
}
