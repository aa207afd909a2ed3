import type { ChatEntry } from './talk'
import type { Agent, Answer, OpenChat, PastMessage, Prompt, Question, Scope } from '@/api/agent'
import { computed, reactive } from 'vue'
import { chatRefresh, chatSse, contextDown, contextUp, createChat, gagentId, pchatHistory, pchatOpen, seeSuggested } from '@/api/agent'
import { usePagedList } from '@/components/list/usePagedList'
import { toast } from '@/kit/feedback'
import { customReport } from '@/pl-base/track'
import { logFailure } from '@/pl-base/utils/log'
import { toTime } from '@/utils/date'
import { withPictures } from './answerBlocks'
import { awaitAnswer, canSend, createEntry, judge } from './talk'

const GREETING = 'Hi，我是你的客户小助理，能够快速帮助分析你的客户，关于客户的问题你都可以问我~'

/** Reads a new answer, or one from the history: it is either a summary of visits, or a text with its parts. */
async function readAnswer({ context, contextData }: Pick<Answer, 'context' | 'contextData'>): Promise<Pick<ChatEntry, 'kind' | 'text' | 'visits' | 'blocks'>> {
  if (context && typeof context === 'object')
    return { kind: 'visits', visits: context }
  return { kind: 'answer', text: context ?? '', blocks: await withPictures(contextData) }
}

async function pastEntry(message: PastMessage): Promise<ChatEntry> {
  const { role, context, contextId, up, lastTime } = message
  const content = role === 'user' ? { kind: 'mine' as const, text: String(context ?? '') } : await readAnswer(message)
  return createEntry({ ...content, time: toTime(lastTime), contextId, feedback: up })
}

export function scopeOf({ module, bizId }: Scope): Scope {
  const scene = bizId ? 'detail' : 'list'
  return { module, ...bizId && { bizId }, ...module === 'customer' && { scene } }
}

/**
 * One conversation with an agent. Each conversation is an object of its own, so that
 * a late answer is added to the conversation in which the user has asked.
 */
export function createConversation(scope: Scope & Partial<OpenChat>, isNew = false) {
  const since = Date.now()
  let chat: OpenChat | undefined
  let lastQuestion: Question

  const history = usePagedList<ChatEntry>(async (page) => {
    const { content = [], ...totals } = await pchatHistory({ ...page, lastTime: since, chatId: chat!.chatId })
    return { ...totals, content: await Promise.all(content.map(pastEntry)) }
  })
  const state = reactive({
    scope,
    since,
    agent: undefined as Agent | undefined,
    entries: [] as ChatEntry[],
    past: computed(() => [...history.list].reverse()),
    history,
    sending: false,
    failed: false,
    error: undefined as unknown,
    needsReason: true,
    open,
    ask,
    again,
    guide,
    judge: (answer: ChatEntry, verdict: 1 | -1, feedback = '') => {
      const contextId = answer.contextId!
      return judge(answer, verdict, () => verdict === 1 ? contextUp({ contextId }) : contextDown({ contextId, feedback }))
    },
  })

  async function open() {
    state.failed = false
    try {
      await begin()
    }
    catch (error) {
      logFailure('assistant', error)
      Object.assign(state, { failed: true, error })
    }
  }

  async function begin() {
    const { chatId, agentId } = scope
    chat = chatId && agentId ? { chatId, agentId } : await (isNew ? createChat : pchatOpen)(scopeOf(scope))
    history.reset()
    state.agent = await gagentId({ id: chat.agentId })
    state.entries.unshift(createEntry({ kind: 'greeting', text: state.agent.openingDialogue || GREETING, questions: state.agent.recommendQuestions }))
  }

  async function answerOf(request: Promise<Answer>): Promise<ChatEntry> {
    const answer = await request
    return createEntry({ ...await readAnswer(answer), contextId: answer.contextId, feedback: 0 })
  }

  async function showAnswer(request: Promise<Answer>): Promise<boolean> {
    const answer = await awaitAnswer(state, answerOf(request))
    if (answer?.contextId)
      seeSuggested({ contextId: answer.contextId }).then(({ suggests }) => answer.questions = suggests, () => {})
    return Boolean(answer)
  }

  function canAsk(): boolean {
    if (!chat) {
      toast('正在加载，请稍候')
      if (state.failed)
        open()
    }
    return Boolean(chat) && canSend(state)
  }

  async function send(text: string, question: Question) {
    state.entries.push(createEntry({ kind: 'mine', text }))
    if (await showAnswer(chatSse(question)))
      lastQuestion = question
    customReport('button_click', { button_title: `知识库:${state.agent?.name}:发送消息`, content: question.context, biz_id: chat!.chatId })
  }

  function ask(input: string | Prompt): boolean {
    if (!canAsk())
      return false
    const isTyped = typeof input === 'string'
    const text = isTyped ? input : input.alias ?? input.category
    if (!text.trim()) {
      toast('请输入内容')
      return false
    }
    const question = isTyped ? { context: input } : { promptId: input.promptId }
    send(text, { chatId: chat!.chatId, ...scope.bizId && { bizId: scope.bizId }, ...question })
    return true
  }

  /** Asks the last question again. The old answer is removed only when the new one has arrived. */
  async function again(old: ChatEntry) {
    if (canAsk() && await showAnswer(chatRefresh(lastQuestion)))
      state.entries = state.entries.filter(({ key }) => key !== old.key)
  }

  /** Shows the prompts of a category, from which the user can choose. If there is only one, it is asked at once. */
  function guide(category: string) {
    const prompts = state.agent!.recommendPrompts!.filter(prompt => prompt.category === category)
    if (prompts.length === 1)
      ask(prompts[0]!)
    else if (canAsk())
      state.entries.push(createEntry({ kind: 'mine', text: category }), createEntry({ kind: 'guide', prompts }))
  }

  return state
}

export type Conversation = ReturnType<typeof createConversation>
