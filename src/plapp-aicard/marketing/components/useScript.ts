import { computed, reactive, ref, shallowRef } from 'vue'
import { outStandardRhetoricContext } from '@/api/rhetoric'
import { useLatest } from '@/components/list/useLatest'
import { hasBadgeRight, readBadgeRights } from '@/pl-base/session/badgeRights'
import { getUserInfoSync } from '@/pl-base/utils/storage'
import { findHiddenIds, unfoldTo } from './outline'

export interface ScriptQuery {
  id?: string
  /** "outside": opened from a link, also without a login. */
  type?: string
  /** Only paragraphs with one of these labels. */
  tags?: string
  /** Who shared the link. */
  userId?: string
  /** Lets outsiders read what was shared. */
  token?: string
}

/** A random id for a reader of a shared link. It distinguishes the readers, but does not identify them. */
const createVisitorId = () => `${Math.floor(Math.random() * 10000)}${Date.now()}`

/** A script as an outline: the user can fold what is below a title. */
export function useScript(query: ScriptQuery & { id: string }) {
  const isOutside = query.type === 'outside'
  const allowed = ref(true)
  const folded = shallowRef(new Set<string>())

  const { data: script, error, loading, load } = useLatest(async () => {
    if (!isOutside) {
      if (!await readBadgeRights())
        throw new Error('rights unknown')
      allowed.value = hasBadgeRight('@app:av:op:rhetoric')
      if (!allowed.value)
        return
    }
    const userId = isOutside ? createVisitorId() : getUserInfoSync().id ?? ''
    return outStandardRhetoricContext({ ...query, tags: query.tags?.split(',').filter(Boolean) ?? [], userId })
  })

  const lines = computed(() => reactive(script.value?.contexts ?? []))
  const hidden = computed(() => findHiddenIds(folded.value, lines.value))

  function toggle(id: string) {
    const next = new Set(folded.value)
    if (!next.delete(id))
      next.add(id)
    folded.value = next
  }
  const reveal = (id: string) => folded.value = unfoldTo(folded.value, lines.value, id)

  return { isOutside, allowed, script, lines, error, loading, load, folded, hidden, toggle, reveal }
}
