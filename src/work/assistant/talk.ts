import type { ShownBlock } from './answerBlocks'
import type { Agent, Prompt, VisitSummary } from '@/api/agent'
import type { PagedList } from '@/components/list/usePagedList'
import { reactive } from 'vue'
import { toast, withLoading } from '@/kit/feedback'
import { customReport } from '@/pl-base/track'
import { logFailure } from '@/pl-base/utils/log'

export interface ChatEntry {
  key: number
  kind: 'mine' | 'greeting' | 'answer' | 'visits' | 'waiting' | 'guide'
  text?: string
  time: number
  /** The parts of an answer, if it has some. */
  blocks?: ShownBlock[]
  visits?: VisitSummary
  contextId?: string
  /** 1: thumb up, -1: thumb down. */
  feedback?: number
  /** Questions that the user could ask next. */
  questions?: string[]
  prompts?: Prompt[]
}

let lastKey = 0
export const createEntry = (given: Omit<ChatEntry, 'key' | 'time'> & { time?: number }): ChatEntry => reactive({ key: ++lastKey, time: Date.now(), ...given })

/** What the page of an assistant shows, the same for all assistants. */
export interface Talk {
  agent?: Pick<Agent, 'name' | 'avatar'>
  entries: ChatEntry[]
  /** Messages from before this page was opened; the newest last. */
  past: ChatEntry[]
  /** Loads more of `past`, if the server sends it page by page. */
  history?: Pick<PagedList<ChatEntry>, 'more' | 'isCompleted'>
  /** An answer is being written. */
  sending: boolean
  failed: boolean
  /** Why the conversation could not be opened. */
  error?: unknown
  /** The buttons below older answers show only after a tap on the answer. */
  foldsTools?: boolean
  /** The user has to give a reason with a thumb down. */
  needsReason?: boolean
  /** The user's picture, if the page shows it beside the user's messages. */
  face?: { url?: string }
  open?: () => void
  /** Returns false if the question was not accepted. */
  ask: (question: string | Prompt) => boolean
  again?: (answer: ChatEntry) => void
  /** Without it, answers have no `AnswerTools`. */
  judge?: (answer: ChatEntry, verdict: 1 | -1, reason?: string) => Promise<boolean>
}

export function canSend({ sending }: Pick<Talk, 'sending'>): boolean {
  if (sending)
    toast('发送太过频繁，请稍后')
  return !sending
}

/** Shows that an answer is being written, until it has arrived or the request has failed. */
export async function awaitAnswer(talk: Pick<Talk, 'entries' | 'sending'>, request: Promise<ChatEntry>): Promise<ChatEntry | undefined> {
  const waiting = createEntry({ kind: 'waiting' })
  talk.entries.push(waiting)
  talk.sending = true
  try {
    const answer = await request
    talk.entries.push(answer)
    return answer
  }
  catch (error) {
    logFailure('assistant', error)
  }
  finally {
    talk.entries = talk.entries.filter(({ key }) => key !== waiting.key)
    talk.sending = false
  }
}

/** Sends the user's thumb up or down for an answer; the same thumb again takes it back. Returns true if the server has saved it. */
export async function judge(answer: ChatEntry, verdict: 1 | -1, send: (value: number) => Promise<unknown>): Promise<boolean> {
  const value = answer.feedback === verdict ? 0 : verdict
  try {
    await withLoading(send(value), { title: '正在反馈', mask: true })
  }
  catch (error) {
    logFailure('assistant', error)
    return false
  }
  answer.feedback = value
  toast({ title: '已反馈', icon: 'success' })
  customReport('button_click', { button_title: `AI助理:反馈${value}` })
  return true
}
