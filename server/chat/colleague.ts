import type { Room } from './chat'
import { accIdOf } from './accounts'
import { deliverMessage, isOnline } from './connections'

/** In the demo, 许静宜 answers every direct message, unless a user is signed in as her. */
const colleague = accIdOf('103')
const THINKS_MS = 1500

const answers = ['收到，我马上看一下', '好的，下午三点前给你回复', '客户已经在路上了，我先去接待', '没问题，资料我发到群里']
let replyCount = 0

export function replyAsColleague(room: Room, from: string): void {
  if (room.group || from === colleague || !room.members.has(colleague))
    return
  setTimeout(() => {
    if (!isOnline(colleague))
      deliverMessage(room, colleague, { type: 'TextElem', payload: { text: answers[replyCount++ % answers.length]! } })
  }, THINKS_MS).unref()
}
