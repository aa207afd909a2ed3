import type { Person } from '../account/people'
import type { WeeklyReport } from './weeklyReports'
import type { Content } from '@/api/chat'
import type { Day } from '@/utils/day'
import { toTime } from '@/utils/date'
import { addDays, toDay, weekdayOf } from '@/utils/day'
import { projectName, projectOf } from '../account/organization'
import { adminsOf, findAssignment, isManager, managersOf, people } from '../account/people'
import { coverage, executionOf } from '../analytics/measures'
import { assistants } from '../chat/accounts'
import { card, openButton, rows } from '../chat/cards'
import { notify } from '../chat/notify'
import { customerOf } from '../customers/customers'
import { SALES } from '../models/models'
import { dailyReportsOf } from './dailyReports'
import { managerReport } from './managerReports'
import { dayIn, measuredPoints, weekIn } from './reportFigures'
import { weeklyReports, writeWeeklyReports } from './weeklyReports'

/** The chat messages of the report assistant. */

/** A chat card about a report, and the last day that the report covers. */
type ReportCard = [day: Day, card: Content]

const share = (rate: number | null) => rate === null ? '-' : `${rate}%`

function dailyCard(userId: string, estateId: string): ReportCard[] {
  const [report] = dailyReportsOf(userId, estateId)
  if (!report)
    return []
  const when = `${Number(report.day.slice(5, 7))}月${Number(report.day.slice(8))}日`
  const keen = report.visits.filter(({ customerId }) => customerOf(customerId)!.aiIntent === 'A').length
  const text = `${when}在${projectName(estateId)}接待 ${report.visits.length} 组客户，其中 ${keen} 组意向较高。`
  const button = openButton('查看日报', '/plapp-aicard/dailyReport/index', { reportId: report.id })
  return [[report.day, card(0, `${when}接待日报`, {
    type: 0,
    content: [{ type: 'image', url: '/files/chat/report.svg' }, { type: 'text', content: text }],
  }, [button], estateId)]]
}

function managerCard(estateId: string): ReportCard {
  const report = managerReport(estateId, addDays(toDay(), -1))
  const { now } = dayIn(report)
  const about = rows({ 项目: projectName(estateId), 到访客户: `${now.visits.length} 组`, 录音覆盖率: share(coverage.audio(now)) })
  const button = openButton('查看简报', '/plapp-aicard/managePaper/managePaper', { reportId: report.id, projectName: projectName(estateId) })
  return [report.day, card(2, '管理层日报', about, [button], estateId)]
}

function weeklyCard(report: WeeklyReport): Content {
  const { estateId, id: reportId } = report
  const { now } = weekIn(report)
  const about = rows({
    项目: projectName(estateId),
    到访客户: `${now.visits.length} 组`,
    录音覆盖率: share(coverage.audio(now)),
    话术执行率: share(executionOf(now, measuredPoints(estateId, SALES))),
  })
  return card(2, '项目周报', about, [openButton('查看周报', '/plapp-aicard/weeklyReport/index', { reportId })], estateId)
}

function readerCard({ estateId, id: reportId }: WeeklyReport): Content {
  return card(2, '周报待解读', rows({ 项目: projectName(estateId) }), [openButton('去解读', '/plapp-aicard/weeklyReport/readerIndex', { reportId })], estateId)
}

/** Sends the report to the managers at this time. */
export function pushWeekly(report: WeeklyReport, time: number): void {
  report.pushAt = time
  setTimeout(() => notify(managersOf(report.estateId), weeklyCard(report), assistants.report), Math.max(0, time - Date.now())).unref()
}

/** The cards that a person has received so far, the newest last. */
export function reportCardsFor({ id, posts }: Person): ReportCard[] {
  const places = posts
    .flatMap(post => post.estates.map(({ estateId }) => ({ post, estateId })))
    .filter(({ post, estateId }) => findAssignment(post, estateId))
    .reverse()
  const managed = places.filter(place => isManager(place) && projectOf(place.estateId)!.status).map(({ estateId }) => estateId)
  const cards = [
    ...weeklyReports.filter(({ estateId }) => managed.includes(estateId)).flatMap((report): ReportCard[] => {
      if (report.pushAt)
        return [[report.last, weeklyCard(report)]]
      return adminsOf(projectOf(report.estateId)!.tenantId).some(admin => admin.id === id) ? [[report.last, readerCard(report)]] : []
    }),
    ...managed.map(managerCard),
    ...places.flatMap(({ estateId }) => dailyCard(id, estateId)),
  ]
  return cards.sort(([a], [b]) => a.localeCompare(b))
}

/** At midnight, sends the reports of the past day. On Mondays, also sends those of the past week. */
function scheduleReports(): void {
  const today = toDay()
  setTimeout(() => {
    if (weekdayOf(toDay()) === 0)
      writeWeeklyReports()
    for (const person of people) {
      const fresh = reportCardsFor(person).filter(([day]) => day === today)
      fresh.forEach(([, card]) => notify([person], card, assistants.report))
    }
    scheduleReports()
  }, toTime(addDays(today, 1)) - Date.now()).unref()
}
scheduleReports()
