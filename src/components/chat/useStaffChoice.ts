import type { StaffTree } from '../contacts/useStaffTree'
import type { StaffNode } from '@/api/contacts'
import { computed, reactive, shallowReactive, shallowRef } from 'vue'
import { getUserInfoSync } from '@/pl-base/utils/storage'
import { peopleIn } from '../contacts/staffTree'

export type StaffChoice = ReturnType<typeof useStaffChoice>

/** The people and whole departments that the user picks for a group. */
export function useStaffChoice(tree: StaffTree) {
  const picked = shallowReactive(new Map<string, StaffNode>())
  /** The chat accounts that are already in the group. They are shown as chosen, and the user cannot change that. */
  const members = shallowRef(new Set<string>())

  const { id: myId } = getUserInfoSync()
  const isMyself = ({ id }: StaffNode) => id === myId
  const isMember = (node: StaffNode) => node.type === 'user' && members.value.has(node.user.imAccId!)
  const isDisabled = (node: StaffNode) => isMyself(node) || isMember(node)

  const chosenNodes = computed(() => {
    const present = peopleIn(tree.root ? [tree.root] : []).filter(node => isMember(node) && !isMyself(node))
    return [...new Map([...present, ...picked.values()].map(node => [node.id, node])).values()]
  })

  /** The picked people who are not in the group yet. Each is listed once, even if their department was picked, too. */
  const newMembers = computed(() => {
    const reachable = peopleIn([...picked.values()]).filter(node => node.user.imAccId && !isDisabled(node))
    return Object.values(Object.fromEntries(reachable.map(({ user }) => [user.imAccId!, user])))
  })

  return reactive({
    members,
    chosenNodes,
    newMembers,
    isDisabled,
    isChecked: (node: StaffNode) => picked.has(node.id) || isMember(node),
    toggleNode: (node: StaffNode) => void (picked.delete(node.id) || picked.set(node.id, node)),
    clear: () => picked.clear(),
  })
}
