import type { Message } from '@/api/chat'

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
