import type { Me } from '../../account/sessions'
import type { Customer } from '../../customers/customers'
import type { Assessment } from '../assessments'
import type { Meeting } from '../meetings'
import type { AssessmentHistory, HistoryEntry, MeetingRecord } from '@/api/assessmentMeeting'
import {
  dizevDetail,
  entryTypes,
  fetchAiRateApi,
  fetchCollaborateCusCountApi,
  fetchDizevDetailV2Api,
  fetchDizevSopSubmitApi,
  fetchGetVisitIdByTavoIdApi,
  fetchHasSopApi,
  fetchLastDizevSopApi,
  fetchPanDurationApi,
  fetchSopACorrectionApi,
  fetchSopAIgnoredApi,
  fetchSopAudioDetailApi,
  fetchSopDetailByEventIdApi,
  fetchSopDetailV2Api,
  fetchSopEvaluateApi,
  fetchSopNeedFieldApi,
  fetchSopPopIgnoredApi,
  fetchSopStageApi,
  fetchSummaryEditApi,
  fetchTavoAiRateApi,
  fetchTavoCollaborateCusCountApi,
  fetchTavoDizevDetailV2Api,
  fetchTavoPanDurationApi,
  getDizevPage,
  getDizevRate,
  getPermission,
} from '@/api/assessmentMeeting'
import { toTime } from '@/utils/date'
import { visitStatusEnum } from '@/utils/labels/visit'
import { findAssignment, isManager, personOf, rightsOf } from '../../account/people'
import { uploads } from '../../core/files'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { formatTimestamp } from '../../core/texts'
import { isShared, memberOf } from '../../customers/collaborations'
import { customerFor, customerToEdit, maySeeCustomer } from '../../customers/customerAccess'
import { visitStage } from '../../customers/customerFacts'
import { customerOf } from '../../customers/customers'
import { visitsBy, visitStatusOf } from '../../customers/customerVisits'
import { ratings } from '../../models/toldPoints'
import { visitOf } from '../../visits/visits'
import { assessmentFor, assessmentOfCustomer } from '../assessmentAccess'
import { completionOf, countCollaborations, minutesSpentOn, modelAnswerRate } from '../assessmentFigures'
import { assessmentBy, assessmentsIn, assessmentsOf } from '../assessments'
import { changesIn, procedureOf, saveMeetingAnswer, soundOf, statusOf, summaryOf } from '../meetingRecords'
import { endStage, isOver, meetingOf, meetingsOn, startMeeting, visitToDiscuss } from '../meetings'

answer(getPermission, (_, { post, estateId }) => rightsOf([post?.tenantRole, findAssignment(post, estateId)?.role]))

// ── The work list ───────────────────────────────────────────────────────────

function isOnWorkList(me: Me, customer: Customer): boolean {
  return isManager(me) || customer.consultantId === me.userId || Boolean(memberOf(customer, me.userId))
}

answer(getDizevPage, ({ page, size, statusList, startTime, endTime, userIds }, me) => {
  const assessments = assessmentsIn(me.estateId).filter(({ customer, visit, status }) => isOnWorkList(me, customer)
    && (!statusList?.length || statusList.includes(String(status)))
    && (!startTime || visit.startTime >= toTime(startTime))
    && (!endTime || visit.startTime <= toTime(endTime))
    && (!userIds?.length || userIds.includes(visit.userId)))
  return {
    page,
    ...pageOf(assessments, { page, size }, ({ id, customer, visit, status, reason }) => ({
      eventRecordId: id,
      status,
      remark: reason,
      cusName: customer.name,
      cusStatus: visitStatusEnum[visitStatusOf(visit.order)],
      majorUserName: personOf(visit.userId)!.name,
      isShare: isShared(customer),
      createTime: formatTimestamp(visit.startTime),
      cusHead: customer.avatar,
    })),
  }
})

answer(getDizevRate, ({ eventRecordIds }, me) => Object.fromEntries(eventRecordIds.flatMap((id) => {
  const assessment = assessmentBy(id)
  return assessment && maySeeCustomer(me, assessment.customer) ? [[id, completionOf(assessment)]] : []
})))

// ── One customer ────────────────────────────────────────────────────────────

function tableEntry({ id, visit, status, reason, customer }: Assessment): HistoryEntry {
  return {
    type: entryTypes.table,
    name: `${visitStatusEnum[visitStatusOf(visit.order)]}盘客表`,
    createTime: formatTimestamp(visit.startTime),
    avatar: personOf(customer.consultantId)!.avatar,
    status,
    remark: reason,
    eventRecordId: id,
  }
}
function meetingEntry({ id, type, startTime, seconds, userId }: Meeting): HistoryEntry {
  const isRecorded = type === entryTypes.recorded
  return {
    type,
    name: isRecorded ? '语音盘客' : '盘客',
    createTime: formatTimestamp(startTime),
    avatar: personOf(userId)!.avatar,
    duration: seconds,
    ...isRecorded && { bizId: id },
  }
}

function historyOf(customer: Customer): AssessmentHistory {
  const { id, dizevId, name, gender, avatar, consultantId, deal, aiIntent } = customer
  const entries = [...assessmentsOf(customer).map(tableEntry), ...meetingsOn(customer).filter(isOver).map(meetingEntry)]
  return {
    cusVisitInfo: {
      cusId: dizevId!,
      tavoId: id,
      cusName: name,
      cusGender: gender === 1 ? '男' : '女',
      cusHead: avatar,
      cusStatus: visitStatusEnum[visitStage(customer)],
      majorUserName: personOf(consultantId)!.name,
      dealStatus: deal,
      aiIntentLevel: aiIntent,
    },
    eventRecordInfos: entries.sort((a, b) => b.createTime.localeCompare(a.createTime)),
  }
}

answer(fetchDizevDetailV2Api, ({ eventRecordId }, me) => historyOf(assessmentFor(me, eventRecordId).customer))
for (const detail of [fetchTavoDizevDetailV2Api, dizevDetail])
  answer(detail, ({ customerId }, me) => historyOf(customerFor(me, customerId)))

const figures = [
  [fetchCollaborateCusCountApi, fetchTavoCollaborateCusCountApi, ({ customer }: Assessment) => countCollaborations(customer)],
  [fetchAiRateApi, fetchTavoAiRateApi, modelAnswerRate],
  [fetchPanDurationApi, fetchTavoPanDurationApi, ({ customer }: Assessment) => minutesSpentOn(customer)],
] as const
for (const [ofEvent, ofCustomer, figure] of figures) {
  answer(ofEvent, ({ eventRecordId }, me) => figure(assessmentFor(me, eventRecordId)))
  answer(ofCustomer, ({ customerId, eventRecordId }, me) => figure(assessmentOfCustomer(me, customerId, eventRecordId)))
}

// ── A meeting ───────────────────────────────────────────────────────────────

/** Only managers lead meetings. */
const mayLead = (me: Me, { estateId }: Customer) => isManager(me, estateId)

answer(fetchHasSopApi, (_, me) => isManager(me))
answer(fetchLastDizevSopApi, ({ tavoId, type }, me) => {
  const last = meetingsOn(customerFor(me, tavoId)).find(meeting => String(meeting.type) === type)
  return last ? procedureOf(last) : null
})
answer(fetchGetVisitIdByTavoIdApi, ({ tavoId }, me) => visitToDiscuss(customerFor(me, tavoId))?.id ?? null)
answer(fetchSopStageApi, ({ tavoId }, me) => ({ stage: 1, bizId: visitToDiscuss(customerFor(me, tavoId))?.id }))

function meetingFor(me: Me, id: string): Meeting {
  const meeting = meetingOf(id)
  return meeting && maySeeCustomer(me, customerOf(meeting.customerId)!) ? meeting : refuse('该盘客记录不存在')
}
function meetingToLead(me: Me, id: string): Meeting {
  const meeting = meetingFor(me, id)
  return mayLead(me, customerOf(meeting.customerId)!) ? meeting : refuse('没有盘客的权限')
}

answer(fetchDizevSopSubmitApi, ({ id, visitId, customerId, type, fileId, duration, stage }, me) => {
  const customer = customerFor(me, customerId)
  if (!mayLead(me, customer))
    refuse('没有盘客的权限')
  const existing = id ? meetingToLead(me, id) : undefined
  if (existing && existing.customerId !== customer.id)
    refuse('该盘客记录不存在')
  if (!visitsBy(customer).some(visit => visit.id === visitId))
    refuse('该来访单不存在')
  if (fileId && !uploads.has(fileId))
    refuse('录音不存在，请重新上传')
  const kind = Number(type) === entryTypes.recorded ? entryTypes.recorded : entryTypes.timed
  const meeting = existing ?? startMeeting(customer, { type: kind, visitId, userId: me.userId })
  endStage(meeting, { stage, seconds: Math.max(0, Number(duration) || 0), fileId })
  return meeting.id
})

function recordOf(meeting: Meeting): MeetingRecord {
  const { name, avatar } = personOf(meeting.userId)!
  return {
    status: statusOf(meeting),
    summary: summaryOf(meeting),
    createTime: formatTimestamp(meeting.startTime),
    duration: meeting.seconds,
    creatorName: name,
    creatorHeadUrl: avatar?.url,
  }
}
answer(fetchSopDetailV2Api, ({ sopId }, me) => recordOf(meetingFor(me, sopId)))
answer(fetchSopDetailByEventIdApi, ({ eventRecordId }, me) => {
  const { customer, visit } = assessmentFor(me, eventRecordId)
  const meeting = meetingsOn(customer).find(({ visitId }) => visitId === visit.id)
  return meeting ? recordOf(meeting) : null
})
answer(fetchSummaryEditApi, ({ id, summary }, me) => {
  meetingToLead(me, id).summary = String(summary).slice(0, 2000)
  return null
})

answer(fetchSopNeedFieldApi, ({ sopId }, me) => changesIn(meetingFor(me, sopId)))
answer(fetchSopPopIgnoredApi, ({ sopId }, me) => !meetingFor(me, sopId).ignored)

function meetingToCorrect(me: Me, id: string): Meeting {
  const meeting = meetingFor(me, id)
  customerToEdit(me, meeting.customerId)
  return meeting
}
answer(fetchSopAIgnoredApi, ({ sopId }, me) => {
  meetingToCorrect(me, sopId).ignored = true
  return null
})
answer(fetchSopACorrectionApi, ({ sopId, fields }, me) => {
  const meeting = meetingToCorrect(me, sopId)
  if (!fields.every(({ fieldId, fieldValue }) => meeting.answersByField[fieldId] === fieldValue))
    refuse('画像变动已更新，请重新查看')
  fields.forEach(({ fieldId }) => saveMeetingAnswer(meeting, fieldId))
  return null
})
answer(fetchSopEvaluateApi, ({ sopId, comparisonProofId, evaluate }, me) => {
  const { visitId } = meetingToCorrect(me, sopId)
  if (!visitOf(visitId)!.recordingIds.some(id => comparisonProofId.startsWith(`${id}-`)))
    refuse('该片段不存在')
  if (![1, 2, 3].includes(evaluate))
    refuse('该评价不存在')
  ratings.set(comparisonProofId, evaluate)
  return null
})
answer(fetchSopAudioDetailApi, ({ sopId }, me) => soundOf(meetingFor(me, sopId)))
