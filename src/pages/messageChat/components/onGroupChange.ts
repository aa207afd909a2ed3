import type { Message } from '@/api/chat'
import type { Heard } from '@/pl-base/chat'
import { on } from '@/kit/events'

/** Somebody came or went, or the group has another name. */
export function onGroupChange(groupID: string, tell: () => void) {
  return on<Heard<Message[]>>('MESSAGE_RECEIVED', ({ data }) => {
    if (data.some(({ type, to }) => type === 'GroupTipElem' && to === groupID))
      tell()
  })
}
