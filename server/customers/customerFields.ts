import type { Visit } from '../visits/visits'
import type { Customer, Profile } from './customers'
import type { ConditionClass } from '@/api/customer'
import type { Condition, ConditionField, FieldFormat, Option, Value } from '@/utils/conditions'
import { describeOptions, isPeriod, matchesCondition } from '@/utils/conditions'
import { visitTimeEnum } from '@/utils/labels/analytics'
import { dealStateEnum, intentLevelEnum } from '@/utils/labels/customer'
import { visitStatusEnum } from '@/utils/labels/visit'
import { isRecorded, minutesOf } from '../visits/visits'
import { serviceScore, visitStage } from './customerFacts'
import { choices } from './customers'
import { visitsBy, visitStatusOf } from './customerVisits'

/** How an answer is given. */
type Kind = 'one' | 'several' | 'text' | 'percentage' | 'time' | 'link' | 'number'

/** `counted`: the customer's normal visits, the oldest first. If the conditions name a period, only the visits in it. */
type Read = (customer: Customer, counted: Visit[], inPeriod: boolean) => Value | Value[] | undefined

export interface Field {
  /** Must not contain "-", which separates the parts of longer ids. */
  id: string
  title: string
  kind: Kind
  read: Read
  options?: Option[]
  /** The format of conditions on this field, if it differs from the usual format of the kind. */
  format?: FieldFormat
  /** Also accepts answers that are not among the options. */
  other?: true
}

/** A field that customers answer. The answer is in their profile. */
export interface ProfileField extends Field {
  key: keyof Profile
  required?: true
  remark?: string
  /** Where answers can come from, besides the consultant. */
  filledBy: ('recording' | 'knowledge' | 'network')[]
}

const toOptions = (labels: Record<string, string>): Option[] => Object.entries(labels).map(([value, name]) => ({ value, name }))

function createProfileField(key: keyof Profile, title: string, kind: Kind, more: Partial<ProfileField> = {}): ProfileField {
  const options = key in choices ? choices[key as keyof typeof choices].map(value => ({ value, name: value })) : undefined
  return { id: `tag_${key}`, key, title, kind, options, filledBy: [], read: ({ profile }) => profile[key] || undefined, ...more }
}

/** The upper ends of the bands, in minutes. One more band contains everything longer. */
const bands = [30, 60, 120]
function durationBand(counted: Visit[]): Value | undefined {
  const minutes = counted.filter(isRecorded).map(minutesOf)
  const mean = minutes.reduce((sum, value) => sum + value, 0) / minutes.length
  return minutes.length ? String(bands.filter(end => mean >= end).length + 1) : undefined
}

const durations = Object.entries(visitTimeEnum).map(([name, value]) => ({ value: value!, name }))

/** If the conditions name a period, the stage is that of the latest visit in it. */
const stageReached: Read = (customer, counted, inPeriod) =>
  inPeriod ? counted.slice(-1).map(({ order }) => visitStatusOf(order)) : visitStage(customer)

/** All that is known of a customer: filters, portrait, description and figures read it here. */
const classes: { id: string, name: string, fields: (Field | ProfileField)[] }[] = [
  {
    id: '1',
    name: '接待信息',
    fields: [
      // The app asks for the list of consultants separately, because each project has its own.
      { id: 'user_id', title: '销售顾问', kind: 'one', read: ({ consultantId }) => consultantId, options: [] },
      { id: 'last_event_time', title: '来访时间', kind: 'time', read: (_, counted) => counted.map(({ startTime }) => startTime) },
      { id: 'visit_status', title: '来访阶段', kind: 'one', read: stageReached, options: toOptions(visitStatusEnum) },
      { id: 'visit_count', title: '来访次数', kind: 'number', read: customer => visitsBy(customer).length },
      { id: 'duration_type', title: '平均接待时长', kind: 'one', read: (_, counted) => durationBand(counted), options: durations },
      { id: 'service_score', title: '服务分', kind: 'number', format: 6, read: serviceScore },
    ],
  },
  {
    id: '2',
    name: '意向与成交',
    fields: [
      { id: 'intent_level', title: '人工评级', kind: 'one', read: ({ intent }) => intent, options: toOptions(intentLevelEnum) },
      { id: 'ai_intent_level', title: 'AI评级', kind: 'one', read: ({ aiIntent }) => aiIntent, options: toOptions(intentLevelEnum) },
      { id: 'deal_status', title: '成交状态', kind: 'one', format: 1, read: ({ deal }) => deal, options: toOptions(dealStateEnum) },
    ],
  },
  {
    id: '3',
    name: '购房需求',
    fields: [
      createProfileField('purpose', '购房目的', 'one', { other: true, required: true, filledBy: ['recording'] }),
      createProfileField('rooms', '意向户型', 'one', { required: true }),
      createProfileField('area', '意向面积（㎡）', 'number', { format: 6 }),
      createProfileField('budget', '购房预算', 'one', { required: true, remark: '房屋总价，不含税费和车位' }),
      createProfileField('downPayment', '首付比例', 'percentage'),
      createProfileField('payment', '付款方式', 'one'),
      createProfileField('moveIn', '期望入住时间', 'time'),
      createProfileField('floors', '楼层偏好', 'several'),
      createProfileField('concerns', '客户关注点', 'several', { other: true, filledBy: ['recording', 'knowledge'] }),
      createProfileField('wish', '客户原话', 'text', { filledBy: ['recording'] }),
      createProfileField('tour', '线上看房', 'link', { filledBy: ['network'] }),
      createProfileField('rivals', '对比楼盘', 'text', { remark: '客户提到的其他项目，多个用顿号分开', filledBy: ['network'] }),
    ],
  },
  {
    id: '4',
    name: '客户背景',
    fields: [
      { id: 'cus_name', title: '客户姓名', kind: 'text', read: ({ name }) => name },
      createProfileField('home', '现住地', 'one', { filledBy: ['network'] }),
      createProfileField('work', '工作地', 'one', { filledBy: ['network'] }),
      createProfileField('family', '家庭结构', 'one', { filledBy: ['recording'] }),
      createProfileField('schooling', '子女就学', 'one'),
      createProfileField('decides', '购房决策人', 'one', { other: true }),
      createProfileField('bought', '置业次数', 'one', { format: 1 }),
    ],
  },
]

export const fields = classes.flatMap(({ fields }) => fields)
const isProfileField = (field: Field | ProfileField): field is ProfileField => 'key' in field

/** The fields that customers answer, by class. */
export const profileClasses = classes
  .map(({ id, name, fields }) => ({ id, name, fields: fields.filter(isProfileField) }))
  .filter(({ fields }) => fields.length)
export const profileFields = profileClasses.flatMap(({ fields }) => fields)

/** The answer as text; empty if it is unknown. */
export function answerOf({ profile }: Customer, { key, kind }: ProfileField): string {
  const text = [profile[key]].flat().join('、')
  return kind === 'percentage' && text ? `${text}%` : kind === 'time' ? text.slice(0, 10) : text
}

// ── Conditions ──────────────────────────────────────────────────────────────

const formats: Record<Kind, FieldFormat> = { one: 2, several: 2, text: 3, percentage: 6, time: 5, link: 4, number: 7 }

export const formatOf = ({ kind, format = formats[kind] }: Field) => format

function toConditionField(field: Field): ConditionField {
  const { id, title, options, other } = field
  return { filedCode: id, filedName: title, fieldFormat: formatOf(field), values: options, supportOther: other }
}

/** A link is of no use as a filter. */
const canFilter = ({ kind }: Field) => kind !== 'link'
export const conditionFields = fields.filter(canFilter).map(toConditionField)
export const conditionClasses: ConditionClass[] = classes.map(({ id, name, fields }) => ({
  classId: id,
  className: name,
  conditions: fields.filter(canFilter).map(toConditionField),
}))

const fieldOf = ({ fieldCode, filedCode }: Condition) => fields.find(({ id }) => id === (fieldCode || filedCode))
export const isKnown = (condition: Condition) => Boolean(fieldOf(condition))

/** A condition on one of these fields, with the chosen values as text. */
export function conditionOn(id: string, values: Value[]): Condition {
  const { filedName: filed, fieldFormat, values: options = [] } = conditionFields.find(({ filedCode }) => filedCode === id)!
  return { filedCode: id, filed, fieldFormat, values, descVal: describeOptions(values, options) }
}

/** Reads the fields of customers. If the conditions name a period, stage and duration come only from the visits in it. */
export function createFieldReader(conditions: Condition[] = []) {
  const period = conditions.find(condition => isPeriod(condition) && condition.values.length)
  return (customer: Customer) => {
    const counted = visitsBy(customer).filter(({ special, startTime }) => !special && (!period || matchesCondition(period, [startTime])))
    return ({ read }: Field): Value[] => [read(customer, counted, Boolean(period)) ?? []].flat()
  }
}

/**
 * Whether the customer meets all conditions. A condition in format -1 has no field: it means the whole group, so every
 * customer meets it. No customer meets any other condition whose field does not exist any more.
 */
export function matchesConditions(customer: Customer, conditions: Condition[] = []): boolean {
  const readField = createFieldReader(conditions)(customer)
  return conditions.every((condition) => {
    const field = fieldOf(condition)
    if (!field)
      return Number(condition.fieldFormat) === -1
    return matchesCondition(condition, readField(field), field.options)
  })
}
