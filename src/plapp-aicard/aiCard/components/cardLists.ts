import type { Right } from '@/api/organization'
import type { CustomerCard, VisitCard } from '@/api/visitList'
import type { FilterKey } from '@/components/filter/filters'
import type { FilterSources, FilterValues } from '@/components/filter/values'
import { computed, reactive, ref } from 'vue'
import { customerList, visitList } from '@/api/visitList'
import { filterOf } from '@/components/filter/filters'
import { listOf } from '@/components/filter/values'
import { usePagedList } from '@/components/list/usePagedList'

const people: FilterKey[] = ['ownerConsultantIds', 'majorUserIds', 'minorUserIds']

/** The two lists of the badge home page: visits, and customers. */
export const cardTabs = [
  {
    id: 1,
    text: '来访客户',
    right: 'app:av:visit:list' as Right,
    request: visitList,
    keys: [
      'dateAll',
      'visitSpecial',
      'intentLevelAi',
      'cusStatus',
      'dealStatuses',
      'hasWarn',
      'hasAudio',
      'compRate',
      'serviceScore',
      'visitTimer',
      'demandRate',
      'interactionRate',
      ...people,
      'status',
    ] as FilterKey[],
  },
  {
    id: 2,
    text: '客户档案',
    right: 'app:av:cus' as Right,
    request: customerList,
    keys: ['dateAll', 'intentLevelAi', 'cusStatus', ...people, 'portraitTypeIds', 'portraitValueIds'] as FilterKey[],
  },
]

/** The server takes a range as two fields, its lowest and its highest value. */
function boundsOf(key: FilterKey, [low = 0, high]: number[] = []) {
  const [min, max] = key === 'compRate' ? ['MIN', 'MAX'] : ['Min', 'Max']
  return { [key + min]: low, [key + max]: high || (filterOf(key).max ?? 100) }
}

function toParams(keys: FilterKey[], form: FilterValues): FilterValues {
  const ranges = keys.filter(key => filterOf(key).kind === 'range')
  return {
    ...form,
    dealStatuses: listOf(form.dealStatuses),
    portraitTypeIds: listOf(form.portraitTypeIds),
    portraitValueIds: listOf(form.portraitValueIds),
    ...Object.assign({}, ...ranges.map(key => boundsOf(key, form[key]))),
  }
}

function emptyForm(keys: FilterKey[]): FilterValues {
  const isList = (key: FilterKey) => filterOf(key).kind !== 'choice' || filterOf(key).multiple
  const fields = keys.filter(key => key !== 'dateAll')
  return { startTime: '', endTime: '', ...Object.fromEntries(fields.map(key => [key, isList(key) ? [] : ''])) }
}

/** In the list of visits, the key is the visit's id: a customer may have several visits there. The server may leave `visit` out. */
export const keyOf = (row: VisitCard | CustomerCard) => 'visit' in row ? row.visit?.id : row.id

/** `preset` is the filter of the first list that the user sees; the next list that opens starts without it. */
export function useCardLists(preset: FilterValues) {
  const id = ref(0)
  const form = ref<FilterValues>({})
  const sources = ref<FilterSources>({})
  const tab = computed(() => cardTabs.find(tab => tab.id === id.value))
  const isUnfiltered = () => tab.value && JSON.stringify(form.value) === JSON.stringify(emptyForm(tab.value.keys))
  const pages = usePagedList<VisitCard | CustomerCard>(
    page => tab.value!.request({ ...page, ...toParams(tab.value!.keys, form.value) }),
    { keyOf, cacheKey: () => isUnfiltered() ? tab.value!.right : '' },
  )

  async function open(newId: number): Promise<void> {
    id.value = newId
    form.value = { ...emptyForm(tab.value!.keys), ...preset }
    preset = {}
    await pages.reset({ clear: true })
  }

  return reactive({ id, form, sources, tab, pages, open })
}

type Query = Partial<Record<'startTime' | 'endTime' | 'intentLevelAi' | 'visitSpecial' | 'majorUserIdsStr' | 'visitTimerStr', string>>

/** The filter for the visits behind a figure: the analytics pages open the badge home page with it. */
export function filterFromQuery({ startTime, endTime, intentLevelAi, visitSpecial, majorUserIdsStr, visitTimerStr }: Query): FilterValues {
  const majorUserIds = majorUserIdsStr ? majorUserIdsStr.split('、') : undefined
  const visitTimer = visitTimerStr?.split('、').map(Number)
  const query = { startTime, endTime, intentLevelAi, visitSpecial, majorUserIds, visitTimer }
  return Object.fromEntries(Object.entries(query).filter(([, value]) => value))
}
