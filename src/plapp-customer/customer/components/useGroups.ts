import type { Group } from '@/api/customer'
import type { PageConfig } from '@/api/pageConfig'
import { computed } from 'vue'
import { customerGroup, customerGroupCount } from '@/api/customer'
import { succeeded } from '@/api/endpoint'
import { fetchPageConfigApi } from '@/api/pageConfig'
import { useLatest } from '@/components/list/useLatest'
import { getEstateInfoSync } from '@/pl-base/utils/storage'
import { PinGroupEnum } from '@/utils/labels/customer'
import { getActiveConditions } from '@/work/customerBook/filterHistory'

/** The temporary group: customers who match the present filter. It has no tab, and only this phone knows it. */
export const TEMPORARY = '0'
/** The groups of customers that the user shares, and that others share with them. Their lists can't be pulled down. */
export const SHARED = ['5', '6']

const noEntrances: PageConfig = { pinTopUps: [], sideTopUps: [], otherTopUps: [], sort: 1 }

/** The user's groups in the user's order, the shortcuts, and the number of customers in each group. */
export function useGroups() {
  const counting = useLatest(async (groupIds: string[]) => {
    const tempCondition = getActiveConditions()
    return { ...await customerGroupCount({ groupIds, tempCondition }), tempCondition }
  }, { cacheKey: 'groupCounts' })

  const config = useLatest(async () => {
    const [groups, page] = await Promise.all([customerGroup(), fetchPageConfigApi({ estateId: getEstateInfoSync().id! })])
    if (!succeeded(page))
      throw page
    const { pinTopUps, sideTopUps, otherTopUps, sort } = page.data ?? noEntrances
    return { groups, page: { pinTopUps: pinTopUps ?? [], sideTopUps: sideTopUps ?? [], otherTopUps: otherTopUps ?? [], sort } }
  }, { cacheKey: 'groups' })
  const all = computed(() => Object.values(config.data.value?.groups ?? {}).flat() as Group[])
  const count = () => counting.load([TEMPORARY, ...all.value.map(({ id }) => id)])

  /** A group that has a shortcut is not listed a second time. */
  const isListed = ({ id }: Group) => !config.data.value!.page.pinTopUps.some(({ bizId }) => bizId === id)
  const shown = computed(() => {
    const { pinGroups = [], sideGroups = [], otherGroups = [] } = config.data.value?.groups ?? {}
    return { pinGroups: pinGroups.filter(isListed), sideGroups: sideGroups.filter(isListed), otherGroups: otherGroups.filter(isListed) }
  })

  return {
    groups: shown,
    entrances: computed(() => config.data.value?.page ?? noEntrances),
    counts: computed(() => counting.data.value?.groupCounts ?? {}),
    /** The filter for which the temporary group was counted. */
    countedFilter: computed(() => counting.data.value?.tempCondition),
    count,
    nameOf: (id: string) => [...all.value, ...PinGroupEnum].find(group => group.id === id)?.groupName ?? '',
    /** Why neither groups nor shortcuts are known. */
    loadError: computed(() => config.data.value ? undefined : config.error.value),
    /** The page doesn't wait for the counts. */
    load: async () => {
      if (await config.load())
        count()
    },
  }
}
