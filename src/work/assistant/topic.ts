import type { OpenChat, Scope } from '@/api/agent'
import { navigate } from '@/kit/pages'
import { get, set } from '@/kit/storage'

/** What the assistant's page is to talk about; `use`: it does so already. */
const STORE = 'AiAgentStore'
type Topic = Scope & Partial<OpenChat>

/** For pages that lie over the assistant's: it turns to the topic once they close. */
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
