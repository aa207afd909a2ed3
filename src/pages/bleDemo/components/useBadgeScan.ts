import type { FoundBadge, useBadge } from '@/pl-base/badge'
import { ref, shallowRef } from 'vue'
import { isDone } from '@/pl-base/badge'

/** Searches for the partner's badges ("minglue") near the phone. */
export function useBadgeScan(badge: ReturnType<typeof useBadge>) {
  const found = shallowRef<FoundBadge[]>([])
  const searching = ref(false)

  async function scan(): Promise<void> {
    found.value = []
    searching.value = true
    await badge.setBleEntity('minglue')
    await badge.getBleCardList({}, (report) => {
      if (isDone(report))
        found.value = [...found.value, ...report.data]
      else
        searching.value = false
    })
  }

  return { found, searching, scan }
}
