import type { Condition, CustomerFilter, StatQuery } from '@/api/analytics'
import type { PeriodChange } from '@/components/date/DateSelect.vue'
import type { Conditions } from '@/utils/conditions'
import { computed, ref, shallowRef } from 'vue'
import { conditionsInForce, isFilter } from '@/components/customer/workspace'
import { getLumenStorage, setLumenStorage } from '@/pl-base/utils/analytics'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'
import { isPeriod } from '@/utils/conditions'
import { toDay } from '@/utils/day'
import { dateTypeEnum } from '@/utils/labels/analytics'
import { presets } from '@/utils/presets'

/** The figures count those whom the customer book lists. Their period is one of their own. */
function filterInForce(): CustomerFilter {
  const { groupIds, conditions } = conditionsInForce()
  return { groupId: groupIds[0] ?? '0', tempCondition: { groupIds, conditions: conditions.filter(condition => !isPeriod(condition)) as Condition[] } }
}

const wholeDays = ([first, last]: string[]) => [`${first} 00:00:00`, `${last} 23:59:59`]

export const TIME_CODE = 'last_event_time'

/** The period and the customers whose figures are on show. They last for the day; `passing`: a page behind the home begins with them and keeps its own choice to itself. */
export function useAnalyticsScope({ passing = false } = {}) {
  const stored = getLumenStorage()
  const today = toDay()
  const ofToday = stored?.tempCondition && toDay(stored.time) === today ? stored : undefined

  const filter = shallowRef(filterInForce())
  const period = shallowRef({
    id: ofToday?.ptabIndex || '0',
    dates: ofToday?.pdate?.length ? ofToday.pdate : wholeDays(stored?.tempCondition ? presets.近一周(today) : presets.昨日(today)),
  })
  const tabIndex = ref(stored?.tabIndex ?? '')

  const query = computed<Omit<StatQuery, 'config'>>(() => ({
    dateType: dateTypeEnum[Number(period.value.id)]!,
    startTime: period.value.dates[0]!,
    endTime: period.value.dates[1]!,
    customerParam: isFilter(filter.value.tempCondition as Conditions) ? filter.value : null,
    tenantId: getUserInfoSync().tenant.id,
    estateId: getEstateInfoSync().id,
  }))

  const keep = () => passing || setLumenStorage({ tempCondition: filter.value, ptabIndex: period.value.id, pdate: period.value.dates, tabIndex: tabIndex.value, time: Date.now() })

  /** The selector also reports what it starts with. */
  function choosePeriod({ type: { id }, date }: PeriodChange): void {
    const dates = wholeDays(date)
    if (!date.length || (id === period.value.id && String(dates) === String(period.value.dates)))
      return
    period.value = { id, dates }
    keep()
  }

  function chooseTab(id: string): void {
    tabIndex.value = id
    keep()
  }

  /** After the filter has changed. */
  function takeFilter(): void {
    filter.value = filterInForce()
    keep()
  }

  return { filter, period, tabIndex, query, choosePeriod, chooseTab, takeFilter }
}
