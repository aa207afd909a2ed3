import type { ShownBlock } from './answerBlocks'
import type { Agent, Answer, OpenChat, PastMessage, Prompt, Question, Scope, VisitSummary } from '@/api/agent'
import { computed, reactive } from 'vue'
import { chatRefresh, chatSse, createChat, gagentId, pchatHistory, pchatOpen, seeSuggested } from '@/api/agent'
import { usePagedList } from '@/components/list/usePagedList'
import { toast } from '@/kit/feedback'
import { customReport } from '@/pl-base/track'
import { logFailure } from '@/pl-base/utils/log'
import { withPictures } from './answerBlocks'

export interface Entry {
  key: number
  kind: 'mine' | 'greeting' | 'answer' | 'visits' | 'waiting' | 'guide'
  text?: string
  time: number
  blocks?: ShownBlock[]
  visits?: VisitSummary
  contextId?: string
  /** 1 and -1: which thumb it got. */
  feedback?: number
  /** What one might ask next. */
  questions?: string[]
  prompts?: Prompt[]
}

const GREETING = 'Hi，我是你的客户小助理，能够快速帮助分析你的客户，关于客户的问题你都可以问我~'

let lastKey = 0
const entry = (given: Omit<Entry, 'key' | 'time'> & { time?: number }): Entry => reactive({ key: ++lastKey, time: Date.now(), ...given })

async function pastEntry({ role, context, contextData = [], contextId, up, lastTime }: PastMessage): Promise<Entry> {
  const common = { time: lastTime, contextId, feedback: up }
  if (typeof context !== 'string')
    return entry({ ...common, kind: 'visits', visits: context })
  if (role === 'user')
    return entry({ ...common, kind: 'mine', text: context })
  return entry({ ...common, kind: 'answer', text: context, blocks: await withPictures(contextData) })
}

export const scopeOf = ({ module, bizId }: Scope): Scope => ({ module, ...bizId && { bizId }, ...module === 'customer' && { scene: bizId ? 'detail' as const : 'list' as const } })

/**
 * One conversation with an agent. A new one is a new object, so that an answer
 * that comes late finds the conversation that asked for it.
 */
export function createConversation(scope: Scope & Partial<OpenChat>, isNew = false) {
  const since = Date.now()
  let chat: OpenChat
  let lastQuestion: Question

  const history = usePagedList<Entry>(async (page) => {
    const { content = [], ...totals } = await pchatHistory({ ...page, lastTime: since, chatId: chat.chatId })
    return { ...totals, content: await Promise.all(content.map(pastEntry)) }
  })
  const state = reactive({
    scope,
    since,
    agent: undefined as Agent | undefined,
    entries: [] as Entry[],
    past: computed(() => history.list.toReversed()),
    history,
    sending: false,
    failed: false,
    open,
    ask,
    again,
    guide,
  })

  async function open() {
    state.failed = false
    try {
      await begin()
    }
    catch (error) {
      logFailure('assistant', error)
      state.failed = true
    }
  }

  async function begin() {
    const { chatId, agentId } = scope
    chat = chatId && agentId ? { chatId, agentId } : await (isNew ? createChat : pchatOpen)(scopeOf(scope))
    history.reset()
    state.agent = await gagentId({ id: chat.agentId })
    state.entries.unshift(entry({ kind: 'greeting', text: state.agent.openingDialogue || GREETING, questions: state.agent.recommendQuestions }))
  }

  /** Shows that an answer is being written until it is there, or has failed. */
  async function wait(request: Promise<Answer>) {
    const waiting = entry({ kind: 'waiting' })
    state.entries.push(waiting)
    state.sending = true
    try {
      const { context, contextData = [], contextId } = await request
      const answer = entry({ kind: 'answer', text: context, blocks: await withPictures(contextData), contextId, feedback: 0 })
      state.entries.push(answer)
      seeSuggested({ contextId }).then(({ suggests }) => answer.questions = suggests, () => {})
      return true
    }
    catch (error) {
      logFailure('assistant', error)
      return false
    }
    finally {
      state.entries = state.entries.filter(({ key }) => key !== waiting.key)
      state.sending = false
    }
  }

  function isFree() {
    if (state.sending)
      toast('发送太过频繁，请稍后')
    return !state.sending && Boolean(chat)
  }

  async function ask(asked: string | Prompt) {
    if (!isFree())
      return
    const text = typeof asked === 'string' ? asked : asked.alias
    if (!text.trim())
      return toast('请输入内容')
    const question: Question = { chatId: chat.chatId, ...scope.bizId && { bizId: scope.bizId }, ...typeof asked === 'string' ? { context: asked } : { promptId: asked.promptId } }
    state.entries.push(entry({ kind: 'mine', text }))
    if (await wait(chatSse(question)))
      lastQuestion = question
    customReport('button_click', { button_title: `知识库:${state.agent?.name}:发送消息`, content: question.context, biz_id: chat.chatId })
  }

  /** The old answer goes once there is a better one. */
  async function again(old: Entry) {
    if (isFree() && await wait(chatRefresh(lastQuestion)))
      state.entries = state.entries.filter(({ key }) => key !== old.key)
  }

  /** The prompts of a category to choose from; a single one is asked at once. */
  function guide(category: string) {
    const prompts = state.agent!.recommendPrompts!.filter(prompt => prompt.category === category)
    if (prompts.length === 1)
      ask(prompts[0]!)
    else if (isFree())
      state.entries.push(entry({ kind: 'mine', text: category }), entry({ kind: 'guide', prompts }))
  }

  return state
}

export type Conversation = ReturnType<typeof createConversation>
