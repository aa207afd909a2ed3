import { DAY, startOfDay } from '@/utils/date'
import { createRandom } from '../core/random'
import { customers } from './customers'

export interface MemoFact {
  id: string
  customerId: string
  /** Who set the reminder. */
  userId: string
  memo: string
  /** 0: no reminder. */
  reminderTime: number
  done: boolean
  updateTime: number
}

const lines = ['回电确认周末能否带家人复访', '把两所学校的资料发给客户', '带上四房的月供测算表', '确认样板间预约时间']
const { randomInt, randomBool, randomItem } = createRandom(20260522)

/** A customer has one memo at most. In the demo, most reminders are in the future, and some are due. */
export const memos: MemoFact[] = customers.filter(() => randomBool(0.3)).map(({ id, consultantId }) => ({
  id: `m${id}`,
  customerId: id,
  userId: consultantId,
  memo: randomItem(lines),
  reminderTime: startOfDay() + (randomBool(0.15) ? -1 : randomInt(1, 6)) * DAY + randomInt(18, 36) * DAY / 48,
  done: false,
  updateTime: startOfDay() - randomInt(1, 5) * DAY + randomInt(20, 40) * DAY / 48,
}))

export const memoOf = (customerId: string) => memos.find(memo => memo.customerId === customerId)
export const isReminderSent = ({ reminderTime }: Pick<MemoFact, 'reminderTime'>) => reminderTime > 0 && reminderTime <= Date.now()
