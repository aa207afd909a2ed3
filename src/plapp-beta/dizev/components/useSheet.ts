import type { SheetField } from '@/api/assessment'
import type { TableField } from '@/utils/answers'
import { computed, ref } from 'vue'
import { commitTableApi, getDescribeApi, getTableApi, SPECIAL_REASON } from '@/api/assessment'
import { useLatest } from '@/components/list/useLatest'
import { unsent } from '@/components/unsent'
import { onReturn } from '@/kit/pages'
import { customReport } from '@/pl-base/track'
import { fieldKinds } from '@/utils/answers'

const [VISIT, PORTRAIT, CUSTOM, DESCRIPTION] = [1, 2, 3, 4]
const [TO_CHECK, SUBMITTED] = [1, 2]
export const ALREADY_SUBMITTED = '已提交/暂不可提交'

/** A question that the page adds when the server's table lacks it. */
function builtIn(bizId: string, title: string, value: string): SheetField {
  return {
    fieldId: '',
    metadataId: bizId,
    bizId,
    title,
    value,
    valueId: null,
    bizSource: VISIT,
    bizValueType: fieldKinds.text,
    required: 1,
    canUpdate: 0,
  }
}
const builtIns = [builtIn('visit_type', '来访状态', '正常'), { ...builtIn('special_reason', '特殊来访原因', ''), fieldId: SPECIAL_REASON }]

type Answer = Partial<Pick<SheetField, 'value' | 'valueId'>>

/** The server gives the answer as the names of the chosen options; a `TableField` also needs their ids. */
export function asQuestion({ fieldId, title, bizValueType, options = [], value, valueId }: SheetField): TableField {
  const names = bizValueType === fieldKinds.one ? [value] : (value ?? '').split(',')
  const chosen = options.filter(({ name }) => names.includes(name))
  return {
    fieldId,
    title,
    bizValueType: bizValueType as TableField['bizValueType'],
    options: options.map(({ name, value }) => ({ valueId: value, value: name })),
    value: value ?? '',
    valueId: valueId || chosen.map(({ value }) => value).join(','),
  }
}

/** One visit's table as the recordings system asks for it. */
export function useSheet() {
  const messageId = ref('')
  /** The phone keeps the user's changes for each table, until that table is submitted. */
  async function read(messageId: string) {
    const sheet = { ...await getTableApi({ messageId }) }
    const kept = unsent<Record<string, Answer>>(`sheet_${messageId}`)
    if (sheet.status === SUBMITTED)
      kept.drop()
    return { messageId, sheet, kept, changes: ref(kept.read() ?? {}) }
  }
  const { data, error, load } = useLatest(read)
  /** Undefined while `data` still holds another table than the one that was requested last. */
  const table = computed(() => data.value?.messageId === messageId.value ? data.value : undefined)
  const info = computed(() => table.value?.sheet)

  const fields = computed(() => {
    const savedFields = info.value?.fieldDataList ?? []
    const missing = savedFields.length ? builtIns.filter(({ bizId }) => !savedFields.some(field => field.bizId === bizId)) : []
    return [...savedFields, ...missing].map(field => ({ ...field, ...table.value!.changes.value[field.metadataId] }))
  })
  function answer({ metadataId }: SheetField, answered: Answer, { changes, kept } = table.value!): void {
    changes.value = { ...changes.value, [metadataId]: answered }
    kept.keep(changes.value)
  }

  // A notice can open the same table above this page. There the user may have changed more.
  onReturn(() => {
    const changes = table.value?.kept.read()
    if (changes)
      table.value!.changes.value = changes
  })

  const byId = (bizId: string) => fields.value.find(field => field.bizId === bizId)
  const visitType = computed(() => byId('visit_type'))
  const specialReason = computed(() => byId('special_reason'))
  const others = computed(() => fields.value.filter(field => field !== visitType.value && field !== specialReason.value))
  const from = (source: number) => computed(() => others.value.filter(({ bizSource }) => bizSource === source))
  const [visitFields, portraitFields, customFields, described] = [from(VISIT), from(PORTRAIT), from(CUSTOM), from(DESCRIPTION)]
  const description = computed(() => described.value[0])

  const changed = computed(() => fields.value.filter(({ metadataId }) => table.value!.changes.value[metadataId]))
  const isNormal = computed(() => visitType.value?.value === '正常')
  const getFieldsToSend = () => isNormal.value
    ? [...visitFields.value, ...portraitFields.value, ...described.value, ...customFields.value, visitType.value!]
    : [...visitFields.value, visitType.value!, specialReason.value!]

  async function regenerateDescription(): Promise<void> {
    const [requestedTable, field] = [table.value!, description.value!]
    const changeable = [...visitFields.value, ...portraitFields.value, ...customFields.value].filter(({ canUpdate }) => canUpdate)
    const descList = changeable.map(({ title, value }) => ({ title, value }))
    const text = await getDescribeApi({ messageId: requestedTable.messageId, descList })
    customReport('button_click', { button_title: '客户白描:重新生成' })
    answer(field, { value: text }, requestedTable)
  }

  const isSubmitted = computed(() => info.value?.status === SUBMITTED)

  async function commit(): Promise<void> {
    const { messageId, kept } = table.value!
    const fieldDataList = getFieldsToSend().map(({ fieldId, bizSource, valueId, value }) => ({ fieldId, bizSource, valueId, value }))
    try {
      await commitTableApi({ messageId, fieldDataList })
    }
    catch (error) {
      // If the server has accepted the table, and only its answer was lost, the page now shows the table as submitted.
      data.value = await read(messageId).catch(() => data.value)
      throw error
    }
    kept.drop()
    customReport('button_click', { button_title: '销售顾问提交盘客表' })
  }

  /** Colleagues fill in the same table, so it is read again, and the user's changes are added. Returns the reason if it can't be submitted. */
  async function submit(): Promise<string | undefined> {
    const now = await read(messageId.value)
    const isAlreadySubmitted = now.sheet.status === SUBMITTED
    const stored = new Map(now.sheet.fieldDataList?.map(({ metadataId, value }) => [metadataId, value]))
    // If a colleague has submitted the table without the user's changes, the page still shows these changes.
    if (!isAlreadySubmitted || changed.value.every(({ metadataId, value }) => stored.get(metadataId) === value))
      data.value = now
    if (isAlreadySubmitted)
      return ALREADY_SUBMITTED
    const missingField = getFieldsToSend().find(({ required, value }) => required === 1 && !value)
    if (missingField)
      return `请填写${missingField.title}`
    await commit()
  }

  return {
    messageId,
    info,
    fields,
    error,
    load: (id: string) => load(messageId.value = id),
    answer,
    visitType,
    specialReason,
    visitFields,
    portraitFields,
    customFields,
    description,
    isNormal,
    isDescriptionOutdated: computed(() => changed.value.some(({ bizSource }) => bizSource !== VISIT)),
    isOpen: computed(() => info.value?.status === TO_CHECK),
    isSubmitted,
    regenerateDescription,
    submit,
  }
}
