import type { Customer, Profile } from './customers'
import type { Visit } from './visits'
import type { ConditionClass } from '@/api/customer'
import type { Condition, ConditionField, FieldFormat, Option, Value } from '@/utils/conditions'
import { meets } from '@/utils/conditions'
import { visitTimeEnum } from '@/utils/labels/analytics'
import { dealStateEnum, intentLevelEnum } from '@/utils/labels/customer'
import { serviceScore, visitsBy, visitStage } from './customerFacts'
import { choices } from './customers'
import { people } from './people'
import { isRecorded, minutesOf } from './visits'

/** `counted`: the normal visits, the newest first; only those in a period when one is asked about. */
type Read = (customer: Customer, counted: Visit[], inPeriod: boolean) => Value | Value[] | undefined

interface Field extends ConditionField { read: Read }

function field(filedCode: string, filedName: string, fieldFormat: FieldFormat, read: Read, values?: Option[], more: Partial<ConditionField> = {}): Field {
  return { filedCode, filedName, fieldFormat, read, values, ...more }
}
const labelled = (labels: Record<string, string>): Option[] => Object.entries(labels).map(([value, name]) => ({ value, name }))
function profileField(name: keyof Profile, label: string, format: FieldFormat = 2, more?: Partial<ConditionField>) {
  return field(`tag_${name}`, label, format, ({ profile }) => profile[name], choices[name].map(value => ({ value, name: value })), more)
}

/** Upper ends in minutes; what is longer falls into the last band. */
const bands = [30, 60, 120]
function durationBand(counted: Visit[]): Value | undefined {
  const minutes = counted.filter(isRecorded).map(minutesOf)
  const mean = minutes.reduce((sum, value) => sum + value, 0) / minutes.length
  return minutes.length ? String(bands.filter(end => mean >= end).length + 1) : undefined
}

/** What conditions can ask about a customer, and where the answer lies. */
const classes: { classId: string, className: string, fields: Field[] }[] = [
  {
    classId: '1',
    className: '接待信息',
    fields: [
      field('user_id', '置业顾问', 2, ({ consultantId }) => consultantId, people.map(({ id, name }) => ({ value: id, name }))),
      field('last_event_time', '最近动态时间', 5, (_, counted) => counted.map(({ startTime }) => startTime)),
      field('visit_status', '来访阶段', 2, (customer, counted, inPeriod) => inPeriod ? counted.slice(0, 1).map(({ order }) => Math.min(order, 5)) : visitStage(customer), labelled({ 1: '首访', 2: '复访', 3: '三访', 4: '四访', 5: '五访及以上' })),
      field('visit_count', '来访次数', 7, ({ id }) => visitsBy(id).length),
      field('duration_type', '平均接待时长', 2, (_, counted) => durationBand(counted), Object.entries(visitTimeEnum).map(([name, value]) => ({ value: value!, name }))),
      field('service_score', '服务分', 6, serviceScore),
    ],
  },
  {
    classId: '2',
    className: '意向与成交',
    fields: [
      field('intent_level', '人工评级', 2, ({ intent }) => intent, labelled(intentLevelEnum)),
      field('ai_intent_level', 'AI评级', 2, ({ aiIntent }) => aiIntent, labelled(intentLevelEnum)),
      field('deal_status', '成交状态', 1, ({ deal }) => deal, labelled(dealStateEnum)),
    ],
  },
  {
    classId: '3',
    className: '购房需求',
    fields: [
      profileField('purpose', '购房目的', 2, { supportOther: true }),
      profileField('rooms', '意向户型'),
      profileField('budget', '购房预算'),
      profileField('concerns', '客户关注点', 2, { supportOther: true }),
    ],
  },
  {
    classId: '4',
    className: '客户背景',
    fields: [
      field('cus_name', '客户姓名', 3, ({ name }) => name),
      profileField('home', '现住地'),
      profileField('work', '工作地'),
      profileField('family', '家庭结构'),
      profileField('bought', '置业次数', 1),
    ],
  },
]

const fields = classes.flatMap(({ fields }) => fields)
const shown = ({ read, ...field }: Field): ConditionField => field

export const conditionFields = fields.map(shown)
export const conditionClasses: ConditionClass[] = classes.map(({ fields, ...own }) => ({ ...own, conditions: fields.map(shown) }))

const codeOf = ({ fieldCode, filedCode }: Condition) => fieldCode || filedCode
export const isKnown = (condition: Condition) => fields.some(({ filedCode }) => filedCode === codeOf(condition))

/** Whether the customer meets them all. A condition on a field that no longer exists is met by nobody. */
export function meetsAll(customer: Customer, conditions: Condition[] = []) {
  const period = conditions.find(condition => codeOf(condition) === 'last_event_time' && condition.values.length)
  const counted = visitsBy(customer.id).filter(({ special, startTime }) => !special && (!period || meets(period, [startTime])))
  return conditions.every((condition) => {
    const field = fields.find(({ filedCode }) => filedCode === codeOf(condition))
    return field ? meets(condition, [field.read(customer, counted, Boolean(period)) ?? []].flat(), field.values) : Number(condition.fieldFormat) === -1
  })
}
