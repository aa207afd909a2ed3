import type { Message } from '@/api/chat'
import type { ChatEventPayload } from '@/pl-base/chat'
import { on } from '@/kit/events'

/** Calls `onChange` when members join or leave the group, or its name changes. */
export function onGroupChange(groupID: string, onChange: () => void) {
  return on<ChatEventPayload<Message[]>>('MESSAGE_RECEIVED', ({ data }) => {
    if (data.some(({ type, to }) => type === 'GroupTipElem' && to === groupID))
      onChange()
  })
}
