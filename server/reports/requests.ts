import type { Visit } from '../visits/visits'
import type { DailyReport } from './dailyReports'
import type { Content } from '@/api/chat'
import { projectName } from '../account/organization'
import { groupBy } from '../analytics/figures'
import { assistants } from '../chat/accounts'
import { card, openButton, rows } from '../chat/cards'
import { notify } from '../chat/notify'
import { formatTimestamp } from '../core/texts'
import { customerOf } from '../customers/customers'
import { talkPointOf } from '../models/models'
import { essays, isAccepted } from '../scripts/essays'
import { countUnfinished, dailyReportsOf, isDone } from './dailyReports'

/** A manager's request to a consultant, who gets it as a chat message. */
interface ManagerRequest { kind: 'record' | 'finish' | 'study', by: string, userId: string, about: string }

export const requests: ManagerRequest[] = []

function sendRequest(request: ManagerRequest, message: Content): void {
  requests.push(request)
  notify([{ id: request.userId }], message, assistants.report)
}

const openReport = ({ id: reportId }: DailyReport) => openButton('查看日报', '/plapp-aicard/dailyReport/index', { reportId })

/** Asks consultants to bind a recording to each of these visits, or to say why there is none. */
export function askForRecordings(by: string, visits: Visit[]): void {
  for (const [userId, consultantVisits] of groupBy(visits, ({ userId }) => userId)) {
    const [{ id: visitId, customerId, estateId, startTime }] = consultantVisits as [Visit]
    const visitTime = formatTimestamp(startTime)
    const about: Record<string, string> = consultantVisits.length > 1 ? { 项目: projectName(estateId), 未绑定录音: `${consultantVisits.length} 组` } : { 来访客户: customerOf(customerId)!.name, 到访时间: visitTime }
    const isReported = ({ visits }: DailyReport) => consultantVisits.some(visit => visits.includes(visit))
    const report = consultantVisits.length > 1 && dailyReportsOf(userId, estateId).find(isReported)
    const button = report ? openReport(report) : openButton('去绑定', '/plapp-aicard/visitorDetail/recording', { visitId, visitTime })
    sendRequest({ kind: 'record', by, userId, about: consultantVisits.map(({ id }) => id).join() }, card(1, '请绑定来访录音', rows(about), [button], estateId))
  }
}

/** Asks a consultant to finish what is still open in these reports. All of them must belong to this consultant. */
export function askToFinish(by: string, reports: DailyReport[]): void {
  const undone = reports.filter(report => !isDone(report))
  const [newest] = undone
  if (!newest)
    return
  const { noDealVisitCount, noDealCusCount } = countUnfinished(undone)
  const about = rows({ 项目: projectName(newest.estateId), 来访未处理: `${noDealVisitCount} 组`, 客户未查看: `${noDealCusCount} 组` })
  const reportIds = undone.map(({ id }) => id).join()
  sendRequest({ kind: 'finish', by, userId: newest.userId, about: reportIds }, card(1, '简报待处理', about, [openReport(newest)], newest.estateId))
}

/** The essay from which a consultant learns a talk point: the company's standard, or else one that a colleague wrote. */
export function lessonFor(speechId: string) {
  const lessons = essays.filter(essay => essay.speechId === speechId && isAccepted(essay))
  return lessons.find(({ essayType }) => essayType === 1) ?? lessons[0]
}

export function askToStudy(by: string, userId: string, estateId: string, speechId: string, rate: number): void {
  const button = openButton('去学习', '/plapp-aicard/essay/essayStudy', { essayId: lessonFor(speechId)!.id })
  const about = rows({ 话术点: talkPointOf(speechId)!.name, 执行率: `${rate}%` })
  sendRequest({ kind: 'study', by, userId, about: speechId }, card(2, '话术学习任务', about, [button], estateId))
}
