import { computed, ref, watch } from 'vue'
import { searchUser } from '@/api/contacts'
import { withLoading } from '@/kit/feedback'
import { useLatest } from '../list/useLatest'
import { personNode } from './staffTree'

/** Finds colleagues by name or phone. Clearing the field also clears the list. */
export function useUserSearch() {
  const keyword = ref('')
  const { data, loading, error, load } = useLatest(async (key: string) => key ? (await withLoading(searchUser({ key })))?.users : [])
  const userList = computed(() => (data.value ?? []).map(personNode))

  /** Returns true if there was a keyword and the search has succeeded. */
  async function inputSearch(): Promise<boolean> {
    const key = keyword.value.trim()
    data.value = []
    const users = await load(key)
    return Boolean(key && users)
  }
  watch(keyword, now => now || load(''))

  return { keyword, userList, loading, error, inputSearch }
}
