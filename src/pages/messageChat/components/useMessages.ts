import type { Message } from '@/api/chat'
import type { Heard } from '@/pl-base/chat'
import { ref, shallowRef } from 'vue'
import { on } from '@/kit/events'
import { onShow, usePageShown } from '@/kit/pages'
import { getMessageList, setMessageRead } from '@/pl-base/chat'
import { logFailure } from '@/pl-base/utils/log'

const PAGE = 20

/** What has been said in a conversation: history by pages, then whatever arrives. */
export function useMessages(conversationID: string) {
  /** The oldest first. */
  const pages = shallowRef<Message[][]>([])
  const loading = ref(false)
  const shown = usePageShown()
  /** Where the next page begins: unknown before the first one, empty after the last. */
  let next: string | undefined

  const markRead = () => void setMessageRead({ conversationID }).catch(error => logFailure('setMessageRead', error))

  async function more(): Promise<void> {
    if (loading.value || next === '')
      return
    loading.value = true
    try {
      const { data } = await getMessageList({ conversationID, nextReqMessageID: next }) ?? {}
      if (!data)
        return
      if (data.messageList.length)
        pages.value = [data.messageList, ...pages.value]
      next = data.nextReqMessageID
      markRead()
    }
    catch (error) {
      logFailure('getMessageList', error)
    }
    finally {
      loading.value = false
    }
  }

  function add(messages: Message[]): void {
    const newest = pages.value.at(-1) ?? []
    pages.value = newest.length < PAGE ? [...pages.value.slice(0, -1), [...newest, ...messages]] : [...pages.value, messages]
  }

  on<Heard<Message[]>>('MESSAGE_RECEIVED', ({ data }) => {
    const here = data.filter(message => message.conversationID === conversationID)
    // What arrives before the first page is part of it.
    if (next === undefined || !here.length)
      return
    add(here)
    if (shown.value)
      markRead()
  })

  onShow(() => next !== undefined && markRead())

  return { pages, loading, more, add }
}
