import type { PeriodFigures } from './kind'
import type { Series, SeriesQuery } from '@/api/analyticsDetail'
import { shallowRef } from 'vue'
import { useLatest } from '@/components/list/useLatest'

export type Side = SeriesQuery['direction']
type Place = Omit<SeriesQuery, 'teamId'>

const SIZE = 10

/** The same figures in the periods beside the one on show, page by page to both sides. */
export function usePeriods(request: (place: Place) => Promise<Series<PeriodFigures>>) {
  const list = shallowRef<PeriodFigures[]>([])
  const sides = { left: { hasMore: true, offset: 0 }, right: { hasMore: true, offset: 0 } }
  const underway = new Set<Side>()
  let run = 0

  const { loading, error, load, data } = useLatest(async () => {
    run++
    underway.clear()
    return await request({ direction: 'left', offset: 0, size: SIZE })
  })

  async function start(): Promise<void> {
    const first = await load()
    if (!first)
      return
    list.value = first.content
    sides.left = first
    sides.right = { hasMore: true, offset: 0 }
  }

  /** A page that fails is asked for when the columns come to their end again. */
  async function more(direction: Side): Promise<void> {
    const own = run
    if (!sides[direction].hasMore || underway.has(direction))
      return
    underway.add(direction)
    try {
      const page = await request({ direction, offset: sides[direction].offset, size: SIZE })
      if (own !== run)
        return
      sides[direction] = page
      list.value = direction === 'left' ? [...page.content, ...list.value] : [...list.value, ...page.content]
    }
    catch {}
    finally {
      if (own === run)
        underway.delete(direction)
    }
  }

  return { list, loading, error, data, start, more }
}
