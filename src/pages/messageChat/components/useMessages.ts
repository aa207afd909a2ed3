import type { Message } from '@/api/chat'
import type { ChatEventPayload } from '@/pl-base/chat'
import { computed, ref, shallowRef } from 'vue'
import { on } from '@/kit/events'
import { onShow, usePageShown } from '@/kit/pages'
import { getMessageList, onDelivered, reconnect, setMessageRead, unsentIn } from '@/pl-base/chat'
import { logFailure } from '@/pl-base/utils/log'
import { addUnsent, insertMessages } from './thread'

/** The messages of a conversation, in pages: those on the server, and those that still have to be sent. */
export function useMessages(conversationID: string) {
  /** The oldest first. */
  const sent = shallowRef<Message[][]>([])
  const pages = computed(() => addUnsent(sent.value, unsentIn(conversationID)))
  const loading = ref(false)
  const failed = ref(false)
  const shown = usePageShown()
  /** The message id from which the next page is loaded. Undefined before the first page, empty after the last. */
  let next: string | undefined
  /** Messages that have arrived since the newest page was requested. The answer may be older than they are. */
  let arrived: Message[] = []

  const markRead = () => void setMessageRead({ conversationID }).catch(error => logFailure('setMessageRead', error))

  /** Loads the newest page. After a lost connection, the page is added to the messages on the screen, or replaces them if messages in between are missing. */
  async function fetchLatest(): Promise<void> {
    arrived = []
    const { data } = await getMessageList({ conversationID }) ?? {}
    if (!data)
      throw new Error('refused')
    const newest = data.messageList.at(-1)?.sequence ?? 0
    const newer = arrived.filter(({ sequence }) => sequence! >= newest)
    const ids = new Set(sent.value.at(-1)?.map(({ ID }) => ID))
    const joins = next === undefined || data.messageList.some(({ ID }) => ids.has(ID))
    sent.value = insertMessages(joins ? sent.value : [], [...data.messageList, ...newer])
    if (next === undefined || !joins)
      next = data.nextReqMessageID
    if (shown.value)
      markRead()
  }

  async function fetchEarlier(): Promise<void> {
    const { data } = await getMessageList({ conversationID, nextReqMessageID: next }) ?? {}
    if (!data)
      throw new Error('refused')
    const ids = new Set(sent.value[0]?.map(({ ID }) => ID))
    const page = data.messageList.filter(({ ID }) => !ids.has(ID))
    if (page.length)
      sent.value = [page, ...sent.value]
    next = data.nextReqMessageID
  }

  async function load(part: () => Promise<void>): Promise<void> {
    if (loading.value)
      return
    loading.value = true
    failed.value = false
    try {
      await reconnect()
      await part()
    }
    catch (error) {
      logFailure('getMessageList', error)
      failed.value = true
    }
    finally {
      loading.value = false
    }
  }

  on<ChatEventPayload<Message[]>>('MESSAGE_RECEIVED', ({ data }) => {
    const messages = data.filter(message => message.conversationID === conversationID)
    arrived.push(...messages)
    // Messages that arrive before the first page has loaded are added with that page.
    if (next === undefined || !messages.length)
      return
    sent.value = insertMessages(sent.value, messages)
    if (shown.value)
      markRead()
  })

  onDelivered((message) => {
    if (message.conversationID === conversationID)
      sent.value = insertMessages(sent.value, [message])
  })

  onShow(() => next !== undefined && markRead())

  return {
    pages,
    loading,
    failed,
    loadLatest: () => load(fetchLatest),
    more: async () => next !== '' && load(next === undefined ? fetchLatest : fetchEarlier),
  }
}
