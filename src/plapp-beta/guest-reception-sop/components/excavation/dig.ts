import type { DugField } from '@/api/assessmentMeeting'
import type { DizevId, TavoId } from '@/api/customerDetail'
import { onMounted } from 'vue'
import { addComment } from '@/api/customerDetail'
import { useLatest } from '@/components/list/useLatest'
import { toast, withLoading } from '@/kit/feedback'

/** What is searched for, and in which meeting. */
export interface Dig { field: DugField, customerId: DizevId, tavoId: TavoId, sopId: string, visitId: string, audioIds: string[] }

export const tagOf = ({ field, sopId }: Pick<Dig, 'field' | 'sopId'>) => ({ sopId, tagName: field.title, tagValue: String(field.value ?? '') })
export const searchOf = (dig: Dig) => ({ ...tagOf(dig), visitId: dig.visitId, fieldId: dig.field.fieldId })

/** Saves what was found as a comment on the answer, for all colleagues who look at the customer. */
export async function saveAsComment({ tavoId, ...dig }: Pick<Dig, 'field' | 'sopId' | 'tavoId'>, comments: string): Promise<void> {
  const { tagName, tagValue } = tagOf(dig)
  const sent = addComment({ tavoId, comments, targetId: dig.field.fieldId, targetName: `${tagName}: ${tagValue}` })
  await withLoading(sent, { mask: true }).then(() => toast('评论成功'), () => {})
}

/** Searches when its section opens, and then reports whether the section has something to show. `again` repeats the search. */
export function useDig<Found>(
  search: (reset: boolean) => Promise<Found>,
  isFound: (found?: Found) => boolean,
  report: (found: boolean) => void,
) {
  const { data, loading, error, load } = useLatest(search)
  async function dig(reset: boolean) {
    await load(reset)
    report(Boolean(error.value) || isFound(data.value))
  }
  onMounted(() => dig(false))
  return { data, loading, error, again: () => dig(true) }
}
