import type { AssessmentRow } from '@/api/assessmentMeeting'
import type { FilterValues } from '@/components/filter/values'
import { ref, shallowRef } from 'vue'
import { getDizevPage, getDizevRate } from '@/api/assessmentMeeting'
import { listOf } from '@/components/filter/values'
import { getPageCache } from '@/components/list/pageCache'
import { usePagedList } from '@/components/list/usePagedList'

export interface Query { startTime?: string, endTime?: string, dizevAllUserIdsStr?: string, dizevHasStatusStr?: string }

const split = (text?: string) => text ? text.split('、') : undefined

/** The filter from the page's address: a page with figures opens this list with the tables behind a figure. */
export function filterFromQuery({ startTime = '', endTime = '', dizevAllUserIdsStr, dizevHasStatusStr }: Query): FilterValues {
  return { startTime, endTime, dizevStatus: split(dizevHasStatusStr) ?? '', dizevAllUserIds: split(dizevAllUserIdsStr) ?? [] }
}

/** The assessment tables of a project, and how complete each one is. */
export function useWorkList(preset: FilterValues, onFailure: () => void) {
  const form = ref(preset)
  const cachedRates = getPageCache<Record<string, number | null>>('assessmentRates')
  /** Null: unknown. */
  const rates = shallowRef(cachedRates.data ?? {})

  async function loadRates(rows: AssessmentRow[]) {
    const eventRecordIds = rows.filter(({ status }) => status === 0).map(({ eventRecordId }) => eventRecordId)
    if (!eventRecordIds.length)
      return
    const newRates = await getDizevRate({ eventRecordIds }).catch(() => undefined)
    rates.value = { ...rates.value, ...Object.fromEntries(eventRecordIds.map(id => [id, newRates?.[id] ?? null])) }
    cachedRates.save(rates.value)
  }

  const pages = usePagedList(async (page) => {
    const { startTime, endTime, dizevStatus, dizevAllUserIds } = form.value
    const userIds = listOf(dizevAllUserIds) as string[]
    const statusList = listOf(dizevStatus) as string[]
    const answer = await getDizevPage({ ...page, startTime, endTime, statusList, ...userIds.length && { userIds } }).catch((error) => {
      onFailure()
      throw error
    })
    // The list appears without waiting for the rates.
    loadRates(answer?.content ?? [])
    return answer
  }, {
    size: 15,
    keyOf: ({ eventRecordId }) => eventRecordId,
    cacheKey: () => `assessments_${JSON.stringify(form.value)}`,
  })

  return { form, rates, pages }
}
