import type { PeriodFigures } from './kind'
import type { Series, SeriesQuery } from '@/api/analyticsDetail'
import { computed, shallowRef } from 'vue'
import { useLatest } from '@/components/list/useLatest'

export type Side = SeriesQuery['direction']
type PageRequest = Omit<SeriesQuery, 'teamId'>

const SIZE = 10

/** The chosen figure in earlier and later periods, loaded page by page in both directions. */
export function usePeriods(request: (page: PageRequest) => Promise<Series<PeriodFigures>>) {
  /** Each `start` makes a new list: a late page of an older list changes nothing on the screen. */
  const { loading, error, load, data } = useLatest(async () => {
    const { content, ...left } = await request({ direction: 'left', offset: 0, size: SIZE })
    return { list: shallowRef(content), ends: { left, right: { hasMore: true, offset: 0 } }, loadingSides: new Set<Side>() }
  })

  /** If a page fails, it is requested again when the user next scrolls to the end of the columns. */
  async function more(direction: Side): Promise<void> {
    if (!data.value)
      return
    const { list, ends, loadingSides } = data.value
    if (!ends[direction].hasMore || loadingSides.has(direction))
      return
    loadingSides.add(direction)
    try {
      const { content, ...end } = await request({ direction, offset: ends[direction].offset, size: SIZE })
      ends[direction] = end
      list.value = direction === 'left' ? [...content, ...list.value] : [...list.value, ...content]
    }
    catch {}
    finally {
      loadingSides.delete(direction)
    }
  }

  return { list: computed(() => data.value?.list.value ?? []), loading, error, data, start: load, more }
}
