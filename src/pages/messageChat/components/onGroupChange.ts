import type { Message } from '@/api/chat'
import type { Heard } from '@/pl-base/chat'
import { on } from '@/kit/events'

/** Calls `tell` when members join or leave the group, or its name changes. */
export function onGroupChange(groupID: string, tell: () => void) {
  return on<Heard<Message[]>>('MESSAGE_RECEIVED', ({ data }) => {
    if (data.some(({ type, to }) => type === 'GroupTipElem' && to === groupID))
      tell()
  })
}
