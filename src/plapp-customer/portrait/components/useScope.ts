import type { PortraitScope } from '@/api/portrait'
import type { PeriodChange } from '@/components/date/DateSelect.vue'
import type { PortraitRecord } from '@/work/customerBook/openPortrait'
import { computed, ref, shallowRef } from 'vue'
import { getUnknownCache, setUnknownCache } from '@/api/portrait'
import { getCommonCache } from '@/api/portraitCache'
import { FIRST_DAY } from '@/components/date/periods'
import { logFailure } from '@/pl-base/utils/log'
import { isPeriod, periodCondition } from '@/utils/conditions'
import { toDay, toTimeRange } from '@/utils/day'
import { readJson } from '@/utils/readJson'

const TOTAL = '4'

/** The customers whom the portrait shows: those stored under its key, in the period that the user has chosen. */
export function useScope(key: string, isOutside: boolean) {
  const record = shallowRef<PortraitRecord>()
  const conditions = shallowRef<PortraitRecord['tempCondition']['conditions']>([])
  const period = shallowRef<{ id: string, dates: string[] }>()
  const countsUnknown = ref(true)

  async function load(): Promise<void> {
    const [cached, unknown] = await Promise.all([getCommonCache({ key }), isOutside ? 1 : getUnknownCache().catch(() => 1)])
    const read = readJson<PortraitRecord>(cached.cacheStr) as PortraitRecord
    conditions.value = read.tempCondition.conditions ?? []
    const [first, last] = conditions.value.find(isPeriod)?.values ?? []
    period.value = first && last
      ? { id: '0', dates: [first, last].map(toDay) }
      : { id: TOTAL, dates: [FIRST_DAY, toDay()] }
    countsUnknown.value = unknown !== 0
    record.value = read
  }

  /** Returns whether the period has changed: the selector also reports the period that it starts with. */
  function choosePeriod({ type: { id }, date }: PeriodChange): boolean {
    if (!date.length || (id === period.value!.id && String(date) === String(period.value!.dates)))
      return false
    period.value = { id, dates: date }
    const others = conditions.value!.filter(condition => !isPeriod(condition))
    conditions.value = [...others, periodCondition(id === TOTAL ? [] : toTimeRange(date))]
    return true
  }

  function toggleUnknown(): void {
    countsUnknown.value = !countsUnknown.value
    if (!isOutside)
      setUnknownCache({ status: Number(countsUnknown.value) }).catch(error => logFailure('setUnknownCache', error))
  }

  const days = computed(() => toTimeRange(period.value?.dates ?? []))
  const query = computed((): PortraitScope => {
    const { tenantId, estateId, currentUserId, groupId, tempCondition } = record.value!
    return {
      ...{ key, tenantId, estateId, currentUserId, groupId },
      tempCondition: { groupIds: tempCondition.groupIds, conditions: conditions.value },
      unknownSwitch: Number(countsUnknown.value),
      startTime: days.value[0]!,
      endTime: days.value[1]!,
    }
  })

  return { record, conditions, period, days, countsUnknown, query, load, choosePeriod, toggleUnknown }
}
