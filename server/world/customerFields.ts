import type { Customer, Profile } from './customers'
import type { ConditionClass } from '@/api/customer'
import type { Condition, ConditionField, FieldFormat, Option, Value } from '@/utils/conditions'
import { meets } from '@/utils/conditions'
import { dealStateEnum, intentLevelEnum } from '@/utils/labels/customer'
import { latestEvent, serviceScore, visitsBy, visitStage } from './customerFacts'
import { choices } from './customers'
import { people } from './people'

type Read = (customer: Customer) => Value | Value[] | undefined

interface Field extends ConditionField { read: Read }

function field(filedCode: string, filedName: string, fieldFormat: FieldFormat, read: Read, values?: Option[], more: Partial<ConditionField> = {}): Field {
  return { filedCode, filedName, fieldFormat, read, values, ...more }
}
const labelled = (labels: Record<string, string>): Option[] => Object.entries(labels).map(([value, name]) => ({ value, name }))
function profileField(name: keyof Profile, label: string, format: FieldFormat = 2, more?: Partial<ConditionField>) {
  return field(`tag_${name}`, label, format, ({ profile }) => profile[name], choices[name].map(value => ({ value, name: value })), more)
}

/** What conditions can ask about a customer, and where the answer lies. */
const classes: { classId: string, className: string, fields: Field[] }[] = [
  {
    classId: '1',
    className: '接待信息',
    fields: [
      field('user_id', '置业顾问', 2, ({ consultantId }) => consultantId, people.map(({ id, name }) => ({ value: id, name }))),
      field('last_event_time', '最近动态时间', 5, latestEvent),
      field('visit_status', '来访阶段', 2, visitStage, labelled({ 1: '首访', 2: '复访', 3: '三访', 4: '四访', 5: '五访及以上' })),
      field('visit_count', '来访次数', 7, ({ id }) => visitsBy(id).length),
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
  return conditions.every((condition) => {
    const field = fields.find(({ filedCode }) => filedCode === codeOf(condition))
    return field ? meets(condition, [field.read(customer) ?? []].flat(), field.values) : Number(condition.fieldFormat) === -1
  })
}
