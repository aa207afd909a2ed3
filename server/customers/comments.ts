import { HOUR } from '@/utils/date'
import { managersOf } from '../account/people'
import { createRandom } from '../core/random'
import { visits } from '../visits/visits'
import { customers } from './customers'

export interface CommentFact {
  id: string
  customerId: string
  /** What the comment is about: a focus point, a talk point, or a field of the portrait. */
  targetId?: string
  targetName?: string
  userId: string
  time: number
  text: string
}

const lines = [
  '客户很看重学区，下次带上教育局的划片文件',
  '先生在意通勤，建议早高峰带他走一遍到地铁站的路',
  '预算卡得比较紧，准备一张两成首付的月供表',
  '家里老人下周过来，约好一起看样板间',
  '隔壁楼盘也在看，把物业和地铁距离的对比讲清楚',
  '四房兴趣明显，重点讲客厅开间和阳台',
  '电话里说这周末有空，提前一天再确认',
  '决策人是太太，沟通以她为主',
]
const { randomInt, randomItem, randomItems } = createRandom(20260521)

/** After each visit the consultant and the managers of the project write down what comes next. */
export const comments: CommentFact[] = customers.flatMap(({ id: customerId, estateId, consultantId }) => {
  const managers = managersOf(estateId).map(({ id }) => id)
  const customerVisits = visits.filter(visit => visit.customerId === customerId)
  return randomItems(lines, Math.min(lines.length, randomInt(0, 2 * customerVisits.length))).map((text, at) => ({
    id: `${customerId}-${at}`,
    customerId,
    userId: randomItem([consultantId, consultantId, ...managers]),
    time: Math.min(Date.now() - HOUR, customerVisits[at % customerVisits.length]!.endTime + randomInt(1, 3) * HOUR),
    text,
  }))
}).sort((a, b) => b.time - a.time)

export function commentsOn(customerId: string, targetId: string): CommentFact[] {
  return comments.filter(comment => comment.customerId === customerId && comment.targetId === targetId)
}
