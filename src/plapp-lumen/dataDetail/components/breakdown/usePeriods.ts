import type { PeriodFigures } from './kind'
import type { Series, SeriesQuery } from '@/api/analyticsDetail'
import { computed, shallowRef } from 'vue'
import { useLatest } from '@/components/list/useLatest'

export type Side = SeriesQuery['direction']
type Place = Omit<SeriesQuery, 'teamId'>

const SIZE = 10

/** The same figures in the periods beside the one on show, page by page to both sides. */
export function usePeriods(request: (place: Place) => Promise<Series<PeriodFigures>>) {
  /** Each start has columns and ends of its own: a page that comes after the next one changes nothing on show. */
  const { loading, error, load, data } = useLatest(async () => {
    const { content, ...left } = await request({ direction: 'left', offset: 0, size: SIZE })
    return { list: shallowRef(content), ends: { left, right: { hasMore: true, offset: 0 } }, underway: new Set<Side>() }
  })

  /** A page that fails is asked for when the columns come to their end again. */
  async function more(direction: Side): Promise<void> {
    if (!data.value)
      return
    const { list, ends, underway } = data.value
    if (!ends[direction].hasMore || underway.has(direction))
      return
    underway.add(direction)
    try {
      const { content, ...end } = await request({ direction, offset: ends[direction].offset, size: SIZE })
      ends[direction] = end
      list.value = direction === 'left' ? [...content, ...list.value] : [...list.value, ...content]
    }
    catch {}
    finally {
      underway.delete(direction)
    }
  }

  return { list: computed(() => data.value?.list.value ?? []), loading, error, data, start: load, more }
}
