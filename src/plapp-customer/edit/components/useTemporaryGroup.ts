import type { FormField } from './formFields'
import type { Condition } from '@/utils/conditions'
import type { FilterStep } from '@/work/customerBook/filterHistory'
import { shallowRef } from 'vue'
import { fetchConditionsByClassApi } from '@/api/customer'
import { emit } from '@/kit/events'
import { back } from '@/kit/pages'
import { customerEvents } from '@/utils/eventNames'
import { clearCurrentTempInfo, clearCurrentTemporaryGroupInfo, getLastActiveHistKey, getTemporaryGroupInfo, getTemporaryGroupInfoKeys, setTempGroupInfo, setTemporaryGroupInfo, tidyAllHistoryInfo, tidyTempGroup } from '@/work/customerBook/filterHistory'
import { saveRecentFilters } from '@/work/customerBook/recentFilters'
import { completeField, conditionsOf, CONSULTANT, descriptionOf, fetchConsultants, isFilled, problemIn, restore, toCondition } from './formFields'

export interface FieldClass { classId: string, className: string, fields: FormField[] }

/** The code of the customer groups. The form shows them like a field, but the filter stores them beside the conditions. */
const GROUPS = '_groups'

function toGroupCondition(groupIds: string[] = []): Condition[] {
  const values = groupIds.filter(id => id !== '0')
  return values.length ? [{ filedCode: GROUPS, fieldFormat: 2, values }] : []
}

/** `earlier`: the conditions of the portrait pages before this one. The form shows them, but the user can't change them. */
function getInitialConditions(): { pending: Condition[], earlier: Condition[] } {
  const inHistory = getTemporaryGroupInfoKeys().length > 0
  const earlier = inHistory ? tidyAllHistoryInfo(getLastActiveHistKey()) : undefined
  const pending = inHistory ? getTemporaryGroupInfo().pending : tidyTempGroup()
  const toConditionList = (set?: FilterStep['tempCondition']) => [...toGroupCondition(set?.groupIds), ...set?.conditions ?? []]
  return { pending: toConditionList(pending), earlier: toConditionList(earlier) }
}

/** The form of the temporary group. */
export function useTemporaryGroup() {
  const classes = shallowRef<FieldClass[]>([])
  const initialValues = new Map<string, string>()
  /** The codes of the fields that the user has filtered since the last portrait page. */
  let narrowed: (string | undefined)[] = []
  /** If the filter has two conditions on one field, the form shows only the later one. These are the earlier ones. */
  let others: Condition[] = []
  /** The codes of the fields whose value differs from the one at the start. The field changed last is at the end. */
  let changedCodes: string[] = []

  async function load() {
    const [consultants, loaded] = await Promise.all([fetchConsultants(), fetchConditionsByClassApi()])
    const { pending, earlier } = getInitialConditions()
    narrowed = pending.map(({ filedCode }) => filedCode)
    others = pending.filter((condition, at) => narrowed.lastIndexOf(condition.filedCode) > at)
    classes.value = (loaded ?? []).map(({ classId, className, conditions }) => ({
      classId,
      className,
      fields: (conditions ?? [])
        .map(field => completeField(field, consultants, { otherConsultants: true }))
        .map(field => ({
          ...restore(field, [...earlier, ...pending]),
          locked: earlier.some(({ filedCode }) => filedCode === field.filedCode),
        }))
        // If the consultants could not be read, their field is shown only when the filter already uses it.
        .filter(({ filedCode, values, saved }) => filedCode !== CONSULTANT || values?.length || saved),
    }))
    for (const field of classes.value.flatMap(({ fields }) => fields))
      initialValues.set(field.filedCode, serializeValue(field))
  }

  const serializeValue = (field: FormField) => JSON.stringify([field.defVal, descriptionOf(field)])

  function change(field: FormField) {
    const { filedCode } = field
    const replaceField = (other: FormField) => other.filedCode === filedCode ? field : other
    classes.value = classes.value.map(group => ({ ...group, fields: group.fields.map(replaceField) }))
    // If the user only clears a period, that is not a choice.
    if (field.fieldFormat === 5 && !field.defVal.length)
      return
    changedCodes = changedCodes.filter(code => code !== filedCode)
    if (serializeValue(field) !== initialValues.get(filedCode))
      changedCodes.push(filedCode)
  }

  async function apply(entry: FilterStep) {
    if (getTemporaryGroupInfoKeys().length)
      setTemporaryGroupInfo(entry)
    else
      setTempGroupInfo(entry)
    await back()
    emit(customerEvents.UpdatePortrayal, { action: 'update' })
  }

  return {
    classes,
    load,
    change,
    apply,
    /** False if a recent filter contains groups that no longer exist. */
    isKnown({ tempCondition: { groupIds = [] } }: FilterStep) {
      const groups = classes.value.flatMap(({ fields }) => fields).find(({ filedCode }) => filedCode === GROUPS)
      return groupIds.every(id => id === '0' || groups?.values?.some(({ value }) => String(value) === id))
    },
    /** Returns what is missing, or else applies the filter. */
    async save(): Promise<string | undefined> {
      const fields = classes.value.flatMap(({ fields }) => fields)
      const filled = fields.filter(isFilled)
      const problem = changedCodes.length ? problemIn(fields) : '请先选择一个条件'
      if (problem || !filled.length)
        return problem ?? '一个分组最少拥有一条条件'
      const groups = filled.find(({ filedCode }) => filedCode === GROUPS)
      const own = fields.filter(field => field !== groups && (!field.locked || narrowed.includes(field.filedCode)))
      const last = filled.find(({ filedCode }) => filedCode === changedCodes.at(-1))
      const entry: FilterStep = {
        groupId: '0',
        tempCondition: {
          groupIds: groups?.defVal.map(String) ?? [],
          groupName: groups && descriptionOf(groups),
          conditions: conditionsOf(own, others),
        },
        actionInfo: last && toCondition(last),
      }
      saveRecentFilters(entry)
      await apply(entry)
    },
    async clear() {
      clearCurrentTemporaryGroupInfo()
      clearCurrentTempInfo()
      await back()
      emit(customerEvents.UpdatePortrayal, { action: 'reset' })
    },
  }
}
