import { pageTable } from '@/pageTable'
import { assessmentsIn } from '../server/assessment/assessments'
import { meetings } from '../server/assessment/meetings'
import { dailyReportsOf } from '../server/reports/dailyReports'
import { managerReport } from '../server/reports/managerReports'
import { approvals } from '../server/visits/approvals'
import { visits } from '../server/visits/visits'

const built = Object.keys(import.meta.glob('../src/{pl-base/pages,pages,plapp-*}/**/*.vue')).map(file => file.slice('../src'.length, -'.vue'.length))
/** These pages can't be opened alone. The first two open another page if a user is signed in, and the last one opens only above another page. */
const notOpenedAlone = ['/pl-base/pages/login/smsLogin', '/plapp-customer/detail/redirect', '/pl-base/pages/upgrade/index']

const badge = '?deviceNo=M2260300117&estateId=502'
const visit = visits.find(({ userId, estateId, recordingIds }) => userId === '101' && estateId === '501' && recordingIds.length)!
const meeting = meetings.find(({ type, stage }) => type === 3 && stage === 2)!

const [daily] = dailyReportsOf('101', '501')
const [table] = assessmentsIn('501').filter(({ visit, status }) => status === 0 && visit.userId === '101')

/** What a page needs to have something to show. */
const queries: Record<string, string> = {
  '/pl-base/pages/noAuth/noAuth': '?type=1',
  '/pl-base/pages/webview/webview': '?url=http%3A%2F%2Flocalhost%2F',
  '/pages/excessive/index': '?title=暂无权限',
  '/pages/addressBook/userDetail': '?userId=102',
  '/pages/messageChat/index': '?type=GROUP&chatId=701',
  '/pages/messageChat/groupSetting': '?groupID=701',
  '/pages/messageChat/searchUserList': '?groupID=701&memberCount=4',
  '/pages/bleDemo/bleDemo': '?sn=M2260300117',
  '/pages/bleDemo/cardDetails': '?sn=M2260300117',
  '/pages/bleCard/transferStatus': '?sn=M2260300117',
  '/pages/bleCard/fileList': '?sn=M2260300117',
  '/plapp-aicard/aiCard/ml-card-discovery': badge,
  '/plapp-aicard/aiCard/ml-card-config': badge,
  '/plapp-aicard/aiCard/device-detail': badge,
  '/plapp-aicard/aiCard/device-connect-status': badge,
  '/plapp-aicard/aiCard/device-profile': `${badge}&name=Wanqing-Phone`,
  '/plapp-beta/collect-cus-info/index': `?eventRecordId=${table!.id}`,
  '/plapp-beta/third/collect-cus-info/index': `?customerId=${table!.customer.id}`,
  '/plapp-beta/dizev/index': `?messageId=${table!.id}`,
  '/plapp-beta/dizev/dizevDetail/detail': `?eventRecordId=${table!.id}`,
  '/plapp-beta/third/dizev/dizevDetail/detail': `?customerId=${table!.customer.id}`,
  '/plapp-customer/detail/index': '?id=11005',
  '/plapp-customer/detail/historyList': '?tavoId=11005',
  '/plapp-customer/detail/export': '?tavoId=11005',
  '/plapp-customer/detail/visitor': '?id=11005',
  '/plapp-customer/noticeList/index': '?tavoId=11005',
  '/plapp-customer/collaborator/share-setting': '?tavoId=11005',
  '/plapp-aicard/resouce/detail': '?id=2001',
  '/plapp-aicard/resouce/detail-base': '?id=2001',
  '/plapp-aicard/resouce/out-voice': '?id=2003&token=b1f6c0d29a5e4e0c8d37',
  '/plapp-aicard/essay/essayStudy': '?essayId=8101&studyStatus=0',
  '/plapp-aicard/marketing/details': '?id=6001',
  '/plapp-aicard/exportMarketing/index': '?id=6001',
  '/plapp-aicard/robot/index': '?id=2001',
  '/plapp-aicard/visitorDetail/customer': `?id=${visit.id}`,
  '/plapp-aicard/customerDetail/index': `?id=${visit.customerId}`,
  '/plapp-aicard/customer-list/index': `?cusId=${visit.customerId}&type=visiting`,
  '/plapp-aicard/dailyReport/index': `?reportId=${daily!.id}`,
  '/plapp-aicard/aiCard/visitListReport': `?reportId=${daily!.id}`,
  '/plapp-aicard/managePaper/managePaper': `?reportId=${managerReport('501', daily!.day).id}`,
  '/plapp-aicard/visit-approval/index': `?approvalId=${approvals[0]!.id}`,
  '/plapp-aicard/salePaperFeedback/index': `?type=2&visitId=${visit.id}`,
  '/plapp-aicard/report/index': '?reportUrl=/files/chat/report.svg',
  '/plapp-aicard/visitorDetail/recording': `?visitId=${visit.id}&visitTime=${visit.startTime}`,
  '/plapp-beta/customerTrimDetails/index': `?eventRecordId=e${visit.id}`,
  '/plapp-beta/third/customerTrimDetails/index': `?customerId=${visit.customerId}`,
  '/plapp-beta/guest-reception-sop/index': `?id=${visit.customerId}&customerId=${visit.customerId}&visitId=${visit.id}&stage=1&type=4`,
  '/plapp-beta/guest-reception-sop/record': `?id=${meeting.id}&tavoId=${meeting.customerId}`,
  '/plapp-beta/guest-reception-sop/sop-audio': `?id=${meeting.id}`,
  '/plapp-beta/guest-reception-sop/customerList': `?customerId=${visit.customerId}&fieldId=tag_purpose&tagName=购房目的&valueStructsVal=["自住"]`,
  '/plapp-beta/NetList/index': `?sopId=${meeting.id}&tagName=现住地&fieldId=tag_home`,
  '/plapp-lumen/dataMethod/myMethod': '?isAdd=1',
  '/plapp-resources/shares/files': '?id=yunqi-plans',
  '/plapp-resources/resources/previewMedia': '?id=9005&name=沙盘区讲解实拍.mp4&type=video',
}

/** Every page that has a file, with its address. */
export const everyPage = Object.keys(pageTable)
  .filter(path => built.includes(path) && !notOpenedAlone.includes(path))
  .map(path => ({ path, address: path + (queries[path] ?? '') }))
