import { computed, ref, shallowRef } from 'vue'
import { useCustomerList } from '@/components/customer/useCustomerList'
import { on } from '@/kit/events'
import { onShow } from '@/kit/pages'
import { customerEvents } from '@/utils/eventNames'
import { endPortraitPreview, forgetGroup, getActiveConditions, getTemporaryGroupInfoKeys, isFilter, withFilterOf } from '@/work/customerBook/filterHistory'
import { TEMPORARY, useGroups } from './useGroups'

const ALL = '1'
const INVALID = '4'

/** One group of customers at a time: those of a tab, of the drawer, or the temporary one. */
export function useCustomerBook() {
  const groups = useGroups()
  endPortraitPreview()
  const conditions = shallowRef(getActiveConditions())
  const isFiltered = computed(() => isFilter(conditions.value))
  const activeId = ref(isFiltered.value ? TEMPORARY : ALL)

  const customers = useCustomerList(() => ({
    groupId: activeId.value,
    ...activeId.value === TEMPORARY && { tempCondition: conditions.value },
  }), undefined, () => activeId.value === ALL ? 'customers' : '')

  function openGroup(id: string) {
    if (id === activeId.value)
      return
    activeId.value = id
    customers.reset({ clear: true })
    groups.count()
  }

  function applyFilter() {
    conditions.value = getActiveConditions()
    activeId.value = isFiltered.value ? TEMPORARY : ALL
    customers.reset({ clear: true })
    groups.count()
  }
  on(customerEvents.UpdatePortrayal, applyFilter)

  /** The user may have changed the filter on a portrait or on the analytics page. */
  onShow(() => {
    const looked = endPortraitPreview()
    if (JSON.stringify(getActiveConditions()) === JSON.stringify(conditions.value))
      return
    const wasTemporary = activeId.value === TEMPORARY
    conditions.value = getActiveConditions()
    if (wasTemporary && isFiltered.value)
      customers.reset({ clear: true })
    else if (wasTemporary)
      openGroup(looked && looked !== TEMPORARY ? looked : ALL)
  })

  /** When the open group was changed, its customers are read again. When it was deleted, the page shows all customers. */
  on(customerEvents.GroupEdit, ({ action, data: { groupId } }: { action: string, data: { groupId: string } }) => {
    if (action === 'del')
      withFilterOf('figures', () => forgetGroup(groupId))
    if (action === 'del' && conditions.value.groupIds.includes(groupId)) {
      forgetGroup(groupId)
      applyFilter()
    }
    if (groupId !== activeId.value)
      return
    activeId.value = action === 'del' ? ALL : activeId.value
    customers.reset({ clear: true })
  })

  /** The temporary group has no number until it has been counted for the present filter. */
  const counts = computed(() => {
    const { [TEMPORARY]: filtered, ...others } = groups.counts.value
    return JSON.stringify(groups.countedFilter.value) === JSON.stringify(conditions.value) ? groups.counts.value : others
  })

  const tabs = computed(() => groups.groups.value.pinGroups.filter(({ id }) => id !== INVALID))

  return {
    ...groups,
    counts,
    customers,
    tabs,
    activeId,
    conditions,
    isFiltered,
    isTemporary: computed(() => activeId.value === TEMPORARY),
    openGroup,
    /** Opens the next or the previous tab. If the open group has no tab, the next one is the first tab. The temporary group stays open. */
    switchTab(by: 1 | -1) {
      const at = tabs.value.findIndex(({ id }) => id === activeId.value)
      const next = tabs.value[at + by]
      if (next && activeId.value !== TEMPORARY)
        openGroup(next.id)
    },
    /** Shows all customers again, or the filtered ones if the filter comes from a history of portraits. */
    async refresh() {
      const former = activeId.value
      activeId.value = getTemporaryGroupInfoKeys().length && isFiltered.value ? TEMPORARY : ALL
      await Promise.all([groups.load(), customers.reset({ clear: activeId.value !== former })])
    },
    /** An edited customer may no longer belong to the open group, and then leaves the list. */
    refreshAfterEdit() {
      customers.refresh()
      groups.count()
    },
  }
}
