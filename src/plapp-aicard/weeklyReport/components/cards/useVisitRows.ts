import type { getVisitCardListApi } from '@/api/weekly'
import { usePagedList } from '@/components/list/usePagedList'
import { fillMissingParts } from '@/utils/values'

/** The visits that a card lists, page by page. */
export function useVisitRows(request: typeof getVisitCardListApi, reportId: string) {
  const rows = usePagedList(async (page) => {
    const { content, ...totals } = await request({ reportId, ...page }) ?? {}
    return { ...totals, content: fillMissingParts(content, 'visit', 'customer') }
  }, { keyOf: ({ visit }) => visit.id })
  rows.reset()
  return rows
}
