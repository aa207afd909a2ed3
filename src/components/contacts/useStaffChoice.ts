import type { StaffTree } from './useStaffTree'
import type { StaffNode } from '@/api/contacts'
import { computed, reactive, shallowReactive, shallowRef } from 'vue'
import { getUserInfoSync } from '@/pl-base/utils/storage'
import { peopleIn } from './staffTree'

export type StaffChoice = ReturnType<typeof useStaffChoice>

/** Whom the user picks for a group: people, and departments as a whole. */
export function useStaffChoice(tree: StaffTree) {
  const picked = shallowReactive(new Map<string, StaffNode>())
  /** The chat accounts in the group already: they show as chosen and stay so. */
  const members = shallowRef(new Set<string>())

  const { id: myId } = getUserInfoSync()
  const isMyself = ({ id }: StaffNode) => id === myId
  const isMember = (node: StaffNode) => node.type === 'user' && members.value.has(node.user.imAccId!)
  const isDisabled = (node: StaffNode) => isMyself(node) || isMember(node)

  const chosenNodes = computed(() => {
    const present = peopleIn(tree.root ? [tree.root] : []).filter(node => isMember(node) && !isMyself(node))
    return [...new Map([...present, ...picked.values()].map(node => [node.id, node])).values()]
  })

  /** Everybody who is new to the group, once, whatever ways they were chosen. */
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
