import { heartBeat, report } from '@/api/track'
import { answerAnyone } from '../../core/http'
import { comeTo, leave } from '../../visits/stays'

/** The collector takes everything; what it was sent is seen in the browser's network view. */
answerAnyone(report, ({ events }) => {
  for (const { id, event, properties } of events ?? []) {
    const { page_id: page, page_query: query } = (properties ?? {}) as Record<string, unknown>
    if (event === 'page_view')
      comeTo(String(id), String(page), String(query))
  }
  return null
})
answerAnyone(heartBeat, ({ eventIds }) => {
  leave(eventIds)
  return null
})
