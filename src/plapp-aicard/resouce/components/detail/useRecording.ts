import { computed, reactive } from 'vue'
import { detailApi } from '@/api/audio'
import { getAudioApi } from '@/api/recording'
import { useLatest } from '@/components/list/useLatest'
import { withLoading } from '@/kit/feedback'

/** The ids of the recordings before and after; empty if there is none. */
interface Neighbours { pre: string, next: string }

const none: Neighbours = { pre: '', next: '' }
const idOf = (id: string | number = 0) => String(id) === '0' ? '' : String(id)

/** Loads a recording and finds its neighbours: in the list `ids`, or through the server if the page was opened for a single recording. */
export function useRecording(ids: string[]) {
  const { data, error, load } = useLatest(async (id: string) => ({ detail: await detailApi({ id }) }))
  const { data: neighbours, reset } = useLatest((request: Promise<Neighbours>) => request)

  async function findNeighbours(audioId: string): Promise<Neighbours> {
    const at = ids.indexOf(audioId)
    if (ids.length > 1)
      return { pre: ids[at - 1] ?? '', next: ids[at + 1] ?? '' }
    try {
      const { pre, next } = await getAudioApi({ audioId })
      return { pre: idOf(pre), next: idOf(next) }
    }
    catch {
      return none
    }
  }

  /** Also requests the neighbours, but does not wait for them. */
  async function open(id: string): Promise<boolean> {
    const request = findNeighbours(id)
    const isOpen = Boolean(await withLoading(load(id), { title: '数据加载中...', mask: true }))
    if (isOpen)
      reset(request)
    return isOpen
  }

  return reactive({
    detail: computed(() => data.value?.detail),
    neighbours: computed(() => neighbours.value ?? none),
    /** The server does not know the recording. */
    isMissing: computed(() => Boolean(data.value) && !data.value!.detail),
    /** Why there is nothing to show. */
    failure: computed(() => data.value ? undefined : error.value),
    /** Returns false if the request failed, or if the user has opened another recording meanwhile. The shown recording then stays. */
    open,
  })
}
