import type { Entry } from './conversation'
import { contextDown, contextUp } from '@/api/agent'
import { toast, withLoading } from '@/kit/feedback'
import { customReport } from '@/pl-base/track'

/** A thumb for an answer. The same one again takes it back. */
export async function judge(entry: Entry, verdict: 1 | -1, feedback = '') {
  const contextId = entry.contextId!
  await withLoading(verdict === 1 ? contextUp({ contextId }) : contextDown({ contextId, feedback }), { title: '正在反馈', mask: true })
  entry.feedback = entry.feedback === verdict ? 0 : verdict
  toast({ title: '已反馈', icon: 'success' })
  customReport('button_click', { button_title: `AI助理:反馈${entry.feedback}` })
}
