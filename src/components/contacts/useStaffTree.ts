import type { DepartmentNode } from '@/api/contacts'
import { computed, reactive, ref } from 'vue'
import { getStaffTree } from '@/api/contacts'
import { withLoading } from '@/kit/feedback'
import { useLatest } from '../list/useLatest'
import { pathTo } from './staffTree'

export type StaffTree = ReturnType<typeof useStaffTree>

/** The company's staff. One department is open at a time; at first, the company itself. */
export function useStaffTree() {
  const { data: root, loading, error, load } = useLatest((): Promise<DepartmentNode> => {
    const tree = getStaffTree({ principal: 1 })
    return root.value ? tree : withLoading(tree, { mask: true })
  }, { cacheKey: 'staff' })
  const openId = ref('')
  /** The path from the company to the open department. If that department is not found, only the company. */
  const breadcrumbs = computed(() => {
    const path = root.value ? pathTo(root.value, openId.value) : []
    return path.length || !root.value ? path : [root.value]
  })
  const currentList = computed(() => (breadcrumbs.value.at(-1)?.subNodes ?? []).filter(node => node.type === 'org' || node.user))

  return reactive({ root, loading, error, load, openId, breadcrumbs, currentList, openNode: (id: string) => void (openId.value = id) })
}
