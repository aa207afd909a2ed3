import { heartBeat, report } from '@/api/track'
import { answerAnyone } from '../../core/http'
import { endPageView, startPageView } from '../../visits/pageViews'

/** Of the app's usage events, the back end keeps only page views. The browser's network view shows all that the app sends. */
answerAnyone(report, ({ events }) => {
  for (const { id, event, properties } of events ?? []) {
    const { page_id: page, page_query: query } = (properties ?? {}) as Record<string, unknown>
    if (event === 'page_view')
      startPageView(String(id), String(page), String(query))
  }
  return null
})
answerAnyone(heartBeat, ({ eventIds }) => {
  endPageView(eventIds)
  return null
})
