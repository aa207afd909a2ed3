import type { Condition, CustomerFilter, StatQuery } from '@/api/analytics'
import type { PeriodChange } from '@/components/date/DateSelect.vue'
import type { Conditions } from '@/utils/conditions'
import { computed, ref, shallowRef } from 'vue'
import { FIRST_DAY } from '@/components/date/periods'
import { getLumenStorage, setLumenStorage } from '@/pl-base/utils/analytics'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'
import { isPeriod } from '@/utils/conditions'
import { toDay, toTimeRange } from '@/utils/day'
import { dateTypeEnum } from '@/utils/labels/analytics'
import { presets } from '@/utils/presets'
import { clearCurrentTempInfo, clearCurrentTemporaryGroupInfo, copyFilterTo, getActiveConditions, getTemporaryGroupInfoKeys, isFilter, withFilterOf } from '@/work/customerBook/filterHistory'

/** The analytics page keeps its own customer filter until the end of the day. At first it takes over the filter of the customer book. */
export function initFilter(): void {
  const { pdate, time } = getLumenStorage() ?? {}
  if (!pdate)
    return withFilterOf('book', () => copyFilterTo('figures'))
  if (toDay(time) !== toDay()) {
    clearCurrentTemporaryGroupInfo()
    clearCurrentTempInfo()
  }
}

/** The customers that the figures count. Periods are left out of this filter, since the page has a period of its own. */
function getActiveFilter(): CustomerFilter {
  const { groupIds, conditions } = getActiveConditions()
  const others = conditions.filter(condition => !isPeriod(condition)) as Condition[]
  return { groupId: groupIds[0] ?? '0', tempCondition: { groupIds, conditions: others } }
}

interface ChosenPeriod { id: string, dates: string[] }
const ofDays = (span: string[]): ChosenPeriod => ({ id: '0', dates: toTimeRange(span) })

/** The period to begin with: what the user chose today, or the last week after a choice on an earlier day. Without any choice: the period of the customer filter, else all time for a portrait, else yesterday. */
function getInitialPeriod({ time, ptabIndex, pdate }: ReturnType<typeof getLumenStorage> = {}): ChosenPeriod {
  const today = toDay()
  if (ptabIndex && pdate)
    return toDay(time) === today ? { id: ptabIndex, dates: pdate } : ofDays(presets.近一周(today))
  const period = getActiveConditions().conditions.find(isPeriod)?.values
  if (period)
    return ofDays(period.map(toDay))
  return getTemporaryGroupInfoKeys().length ? { id: '4', dates: toTimeRange([FIRST_DAY, today]) } : ofDays(presets.昨日(today))
}

/** The period and the customers that the figures are about, kept until the end of the day. `passing`: a page behind the home page begins with them, but does not save its own choice. */
export function useAnalyticsScope({ passing = false } = {}) {
  const stored = getLumenStorage()
  const filter = shallowRef(getActiveFilter())
  const period = shallowRef(getInitialPeriod(stored))
  const tabIndex = ref(stored?.tabIndex ?? '')

  const query = computed<Omit<StatQuery, 'config'>>(() => ({
    dateType: dateTypeEnum[Number(period.value.id)]!,
    startTime: period.value.dates[0]!,
    endTime: period.value.dates[1]!,
    customerParam: isFilter(filter.value.tempCondition as Conditions) ? filter.value : null,
    tenantId: getUserInfoSync().tenant.id,
    estateId: getEstateInfoSync().id,
  }))

  function saveScope(): void {
    if (passing)
      return
    setLumenStorage({
      ptabIndex: period.value.id,
      pdate: period.value.dates,
      tabIndex: tabIndex.value,
      time: Date.now(),
    })
  }

  /** The selector also reports the period that it starts with. */
  function choosePeriod({ type: { id }, date }: PeriodChange): void {
    const dates = toTimeRange(date)
    if (!date.length || (id === period.value.id && String(dates) === String(period.value.dates)))
      return
    period.value = { id, dates }
    saveScope()
  }

  function chooseTab(id: string): void {
    tabIndex.value = id
    saveScope()
  }

  /** Called after the filter has changed. */
  function refreshFilter(): void {
    filter.value = getActiveFilter()
    saveScope()
  }

  saveScope()
  return { filter, period, tabIndex, query, choosePeriod, chooseTab, refreshFilter }
}
