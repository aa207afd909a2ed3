import type { Message } from '@/api/chat'
import { startOfToday } from '@/utils/today'

/** The number of messages that fill one page of a conversation. */
const PAGE = 20

const inOrder = (a: Message, b: Message) => a.sequence! - b.sequence!

/** Adds messages in the server's order. A message that arrives twice is added once. */
export function insertMessages(pages: Message[][], messages: Message[]): Message[][] {
  const ids = new Set(pages.flatMap(page => page.map(({ ID }) => ID)))
  const placed = [...pages]
  for (const message of messages.filter(({ ID }) => !ids.has(ID) && ids.add(ID))) {
    const at = Math.max(0, placed.findLastIndex(([first]) => inOrder(first!, message) < 0))
    const page = placed[at] ?? []
    const isNewest = at >= placed.length - 1 && !page.some(other => inOrder(message, other) < 0)
    if (isNewest && page.length >= PAGE)
      placed.push([message])
    else
      placed[at] = [...page, message].sort(inOrder)
  }
  return placed
}

/** Adds messages that the server does not have, as the newest. Those of an earlier day stay where they were written until they are sent, or they would stand below all new messages for good. */
export function addUnsent(pages: Message[][], unsent: Message[]): Message[][] {
  // The first page is for messages older than all that are loaded. If one of them left the newest page later, the list would scroll to its end.
  const placed: Message[][] = [[], ...pages]
  for (const message of unsent) {
    const isOld = message.time * 1000 < startOfToday()
    const isBefore = ({ time }: Message) => !isOld || time <= message.time
    const at = Math.max(0, placed.findLastIndex(page => page.some(isBefore)))
    const page = placed[at] ?? []
    const index = page.findLastIndex(isBefore) + 1
    placed[at] = [...page.slice(0, index), message, ...page.slice(index)]
  }
  return placed.filter(page => page.length)
}
