import type { Sheet, SheetField } from '@/api/assessment'
import type { TableField } from '@/utils/answers'
import { computed, ref, shallowRef } from 'vue'
import { commitTableApi, getDescribeApi, getTableApi } from '@/api/assessment'
import { useLatest } from '@/components/list/useLatest'
import { customReport } from '@/pl-base/track'
import { fieldKinds } from '@/utils/answers'

const [VISIT, PORTRAIT, OWN, DESCRIPTION] = [1, 2, 3, 4]
const [TO_CHECK, SUBMITTED] = [1, 2]

/** What stands where a table leaves them out. */
const builtIn = (bizId: string, title: string, value: string): SheetField => ({ fieldId: '', metadataId: bizId, bizId, title, value, valueId: null, bizSource: VISIT, bizValueType: fieldKinds.text, required: 1, canUpdate: 0 })
const visitTypeOf = () => builtIn('visit_type', '来访状态', '正常')
const specialReasonOf = () => ({ ...builtIn('special_reason', '特殊来访原因', ''), fieldId: '301241199606366201' })

/** An answer names its options, and says which they are by their `value`. */
export function asQuestion({ fieldId, title, bizValueType, options = [], value, valueId }: SheetField): TableField {
  const names = bizValueType === fieldKinds.one ? [value] : (value ?? '').split(',')
  return {
    fieldId,
    title,
    bizValueType: bizValueType as TableField['bizValueType'],
    options: options.map(({ name, value }) => ({ valueId: value, value: name })),
    value: value ?? '',
    valueId: valueId || options.filter(({ name }) => names.includes(name)).map(({ value }) => value).join(','),
  }
}

/** One visit's table as the recordings system asks for it. */
export function useSheet() {
  const info = shallowRef<Sheet>()
  const fields = ref<SheetField[]>([])
  /** Something was changed since it was read: the description may no longer fit. */
  const isChanged = ref(false)
  const { error, load: read } = useLatest(getTableApi)
  let messageId = ''

  async function load(id: string): Promise<void> {
    messageId = id
    const fresh = await read({ messageId: id })
    if (!fresh)
      return
    const given = fresh.fieldDataList ?? []
    info.value = fresh
    fields.value = given.length ? [...given, ...[visitTypeOf(), specialReasonOf()].filter(({ bizId }) => !given.some(field => field.bizId === bizId))] : []
    isChanged.value = false
  }

  const byId = (bizId: string) => fields.value.find(field => field.bizId === bizId)
  const visitType = computed(() => byId('visit_type'))
  const specialReason = computed(() => byId('special_reason'))
  const from = (source: number) => computed(() => fields.value.filter(field => field.bizSource === source && field !== visitType.value && field !== specialReason.value))
  const [visit, portrait, own, described] = [from(VISIT), from(PORTRAIT), from(OWN), from(DESCRIPTION)]
  const description = computed(() => described.value[0])

  const isNormal = computed(() => visitType.value?.value === '正常')
  const toSend = () => isNormal.value
    ? [...visit.value, ...portrait.value, ...described.value, ...own.value, visitType.value!]
    : [...visit.value, visitType.value!, specialReason.value!]

  async function reCreate(): Promise<void> {
    const descList = [...visit.value, ...portrait.value, ...own.value].filter(({ canUpdate }) => canUpdate).map(({ title, value }) => ({ title, value }))
    const text = await getDescribeApi({ messageId, descList })
    customReport('button_click', { button_title: '客户白描:重新生成' })
    description.value!.value = text
  }

  async function commit(): Promise<void> {
    await commitTableApi({ messageId, fieldDataList: toSend().map(({ fieldId, bizSource, valueId, value }) => ({ fieldId, bizSource, valueId, value })) })
    customReport('button_click', { button_title: '销售顾问提交盘客表' })
  }

  return {
    info,
    fields,
    error,
    load,
    visitType,
    specialReason,
    visit,
    portrait,
    own,
    description,
    isNormal,
    isChanged,
    isOpen: computed(() => info.value?.status === TO_CHECK),
    isSubmitted: computed(() => info.value?.status === SUBMITTED),
    missing: () => toSend().find(({ required, value }) => required === 1 && !value),
    reCreate,
    commit,
  }
}
