import type { OpenChat, Scope } from '@/api/agent'
import { navigate } from '@/kit/pages'
import { get, set } from '@/kit/storage'

/** The topic that the assistant's page has to open. `use`: the page has opened it already. */
const STORE = 'AiAgentStore'
type Topic = Scope & Partial<OpenChat>

/** For pages that were opened from the assistant's page: the assistant changes to the topic when the user comes back. */
export const chooseTopic = (topic: Topic) => set(STORE, topic)

export function openAssistant(scope: Scope): Promise<void> {
  chooseTopic(scope)
  return navigate('/plapp-resources/ai/robot')
}

export function readTopic(): { topic: Topic, isNew: boolean } {
  const { use, ...topic } = get<Topic & { use?: boolean }>(STORE) ?? {}
  set(STORE, { ...topic, use: true })
  return { topic, isNew: !use }
}
