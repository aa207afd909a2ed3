import type { Day } from '@/utils/day'
import { randomBytes } from 'node:crypto'
import { addDays, toDay, weekOf } from '@/utils/day'
import { projects } from '../account/organization'

/** A user's remark on a card of the report, for its readers. */
export interface Remark { reportType: number, remark: string, userId: string }

export interface WeeklyReport {
  /** Everybody who knows the id may read the report, so it can't be guessed. */
  id: string
  estateId: string
  first: Day
  last: Day
  remarks: Remark[]
  /** When the report is sent to the managers. Once this is set, nobody can add a remark. */
  pushAt?: number
}

const interpreted: Remark[] = [
  { reportType: 2, remark: '周末两天有来访单没有绑定录音，请下班前把工牌放回充电仓。', userId: '110' },
  { reportType: 5, remark: '这几点请在早会上各练一遍。送客前主动约好下一次的时间，并写进来访单。', userId: '110' },
  { reportType: 9, remark: '决策人问得太晚，建议在沙盘前就问清楚家里谁一起拿主意。', userId: '110' },
]

export const weeklyReports: WeeklyReport[] = []

/** Writes each project's report on the week that has ended. In the demo, the report of one project still waits for remarks. */
export function writeWeeklyReports(): void {
  const [first, last] = weekOf(addDays(toDay(), -7))
  weeklyReports.push(...projects.filter(({ status }) => status).map(({ id: estateId }) => ({
    id: randomBytes(12).toString('hex'),
    estateId,
    first,
    last,
    remarks: estateId === '501' ? [...interpreted] : [],
    pushAt: estateId === '502' ? undefined : Date.now(),
  })))
}
writeWeeklyReports()

export const weeklyReportOf = (id: string) => weeklyReports.find(report => report.id === id)
