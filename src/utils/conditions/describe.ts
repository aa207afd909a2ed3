import type { Condition, Option, Value } from './types'
import { formatRecentTime } from '../recentTime'
import { OTHER } from './types'

/** The names of the chosen options, in the order in which they were chosen. */
export function describeOptions(values: Value[], options: Option[], otherContent = '', joiner = '|'): string {
  const nameOf = (value: Value) => value === OTHER ? `其他-${otherContent}` : options.find(option => String(option.value) === String(value))?.name
  return values.map(nameOf).filter(name => name !== undefined).join(joiner)
}

const day = (value?: Value) => formatRecentTime(String(value ?? '').slice(0, 10), { appendTime: false })

/** The values of a saved condition as a text. */
export function describeCondition({ fieldFormat, values, descVal = '' }: Condition): string {
  const [first = '', second = ''] = values
  switch (Number(fieldFormat)) {
    case 3: case 4: return values.join('|')
    case 7: return String(first)
    case 5: return `${day(first)} - ${day(second)}`
    case 6: return `${first} ~ ${second}`
    default: return descVal
  }
}

const PERIOD = 'last_event_time'
export const isPeriod = ({ fieldCode, filedCode }: Pick<Condition, 'fieldCode' | 'filedCode'>) => (fieldCode || filedCode) === PERIOD

/** A condition on the date of the customer's newest visit. With empty `values`, it removes an earlier condition on that date. */
export function periodCondition(values: string[]): Condition {
  const name = '时间筛选'
  return { fieldCode: PERIOD, filedCode: PERIOD, fieldName: name, filed: name, fieldFormat: 5, values }
}

/** One line for each condition. */
export function describeConditions(conditions: Condition[]): string[] {
  return conditions.map((condition) => {
    const choice = describeCondition(condition).replaceAll('|', '、')
    return `${condition.fieldName || condition.filed}：${choice}`
  })
}
