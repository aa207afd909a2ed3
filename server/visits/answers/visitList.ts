import type { Me } from '../../account/sessions'
import type { Customer } from '../../customers/customers'
import type { Visit } from '../visits'
import type { CustomerCard, RecordingText, VisitCard } from '@/api/visitList'
import {
  audioSplitText,
  audioUserTeamList,
  boardVisit,
  customerList,
  customerRecord,
  fetchNoSpecialVisitPageApi,
  fetchUnbindVisitPageApi,
  portraitTree,
  searchCustomer,
  searchVisit,
  searchVoice,
  visitList,
} from '@/api/visitList'
import { toTime } from '@/utils/date'
import { personOf } from '../../account/people'
import { teamsOf } from '../../account/teams'
import { answerCockpit, cockpitFigures } from '../../cockpit/cockpit'
import { answer } from '../../core/http'
import { pageOf, parsePaging } from '../../core/paging'
import { containsText, formatTimestamp, maskedPhone } from '../../core/texts'
import { isShared } from '../../customers/collaborations'
import { customerBookOf } from '../../customers/customerAccess'
import { visitStage } from '../../customers/customerFacts'
import { customerOf, matchesNameOrPhone } from '../../customers/customers'
import { inHundredths, scoreOfVisit } from '../../customers/serviceScores'
import { tagGroups, tagsOf } from '../../models/tagGroups'
import { recordingOf } from '../../recordings/recordings'
import { maySeeVisit, visibleRecordings, visibleVisits } from '../visitAccess'
import { analysisState, demandRate, executionRate, interactionRate, isCounted, warnCount } from '../visitFacts'
import { isRecorded, minutesOf, visitOfRecording, visits } from '../visits'

const toCusStatus = (order: number) => 30 + Math.min(order, 5)

// ── What is asked for ───────────────────────────────────────────────────────

type VisitFilter = Record<string, any>
interface Paging { page: number, size: number }

/** Whether a filter lets a value pass. If nothing is chosen, all values pass. The app sends codes as numbers or as texts. */
function passesFilter(chosen: unknown, ...values: unknown[]) {
  const chosenValues = [chosen ?? ''].flat().map(String).filter(Boolean)
  return !chosenValues.length || values.some(value => chosenValues.includes(String(value)))
}
function inPeriod(time: number, { startTime, endTime }: VisitFilter): boolean {
  return (!startTime || time >= toTime(startTime)) && (!endTime || time <= toTime(endTime))
}

/**
 * Filters with a lowest and a highest value. Only recorded visits can match;
 * a filter over the whole range is ignored. Bands of time don't include their end, so a visit is in only one of them.
 */
const ranges: { low: string, high: string, whole: number, read: (visit: Visit) => number, isBand?: true }[] = [
  { low: 'compRateMIN', high: 'compRateMAX', whole: 100, read: executionRate },
  { low: 'serviceScoreMin', high: 'serviceScoreMax', whole: 100, read: scoreOfVisit },
  { low: 'visitTimerMin', high: 'visitTimerMax', whole: 1000, read: minutesOf, isBand: true },
  { low: 'demandRateMin', high: 'demandRateMax', whole: 100, read: demandRate },
  { low: 'interactionRateMin', high: 'interactionRateMax', whole: 100, read: interactionRate },
]
function isInRanges(visit: Visit, filter: VisitFilter): boolean {
  return ranges.every(({ low, high, whole, read, isBand }) => {
    const [from, to] = [Number(filter[low] ?? 0), Number(filter[high] ?? whole)]
    if (from <= 0 && to >= whole)
      return true
    const value = isRecorded(visit) ? read(visit) : -1
    return value >= from && (to >= whole || value < to || (value === to && !isBand))
  })
}

function matchesFilter(visit: Visit, filter: VisitFilter): boolean {
  const customer = customerOf(visit.customerId)!
  const { aiIntent, deal, consultantId } = customer
  return inPeriod(visit.startTime, filter)
    && (!filter.searchKey || matchesNameOrPhone(customer, filter.searchKey))
    && passesFilter(filter.visitSpecial, visit.special ? 1 : 0)
    && passesFilter(filter.intentLevelAi, aiIntent)
    && passesFilter(filter.cusStatus, toCusStatus(visit.order))
    && passesFilter(filter.dealStatuses, deal)
    && passesFilter(filter.hasAudio, isRecorded(visit))
    && passesFilter(filter.ownerConsultantIds, consultantId)
    && passesFilter(filter.majorUserIds, visit.userId)
    && passesFilter(filter.minorUserIds, ...visit.assistantIds)
    && passesFilter(filter.hasWarn, warnCount(visit) > 0)
    && passesFilter(filter.status, analysisState(visit))
    && isInRanges(visit, filter)
}

// ── What is shown ───────────────────────────────────────────────────────────

function toCustomerSummary({ id, name, phone, gender, avatar, aiIntent, deal }: Customer) {
  return { id, name, phone: maskedPhone(phone), gender, customerAvatar: avatar, intentLevelAi: aiIntent, hasDeal: deal }
}

export function visitCard(visit: Visit): VisitCard {
  return {
    customer: toCustomerSummary(customerOf(visit.customerId)!),
    visit: {
      id: visit.id,
      visitTime: formatTimestamp(visit.startTime),
      visitSpecial: visit.special ? 1 : 0,
      cusStatus: toCusStatus(visit.order),
      warnCount: warnCount(visit),
      isShare: isShared(customerOf(visit.customerId)!),
      serviceScore: inHundredths(scoreOfVisit(visit)),
      audioCount: visit.recordingIds.length,
      analyzeStatus: analysisState(visit),
      waitSyncState: isRecorded(visit) ? undefined : visit.waitSyncState,
      compRate: executionRate(visit),
      majorSaleUser: { avatar: personOf(visit.userId)?.avatar },
    },
  }
}

/** `visitCount` is the length of the list that the card opens. */
function customerCard(me: Me) {
  return (customer: Customer): CustomerCard => {
    const customerVisits = visits.filter(({ customerId }) => customerId === customer.id)
    return {
      ...toCustomerSummary(customer),
      lastVisitTime: formatTimestamp(customerVisits[0]!.startTime),
      cusStatus: toCusStatus(visitStage(customer)),
      visitCount: customerVisits.filter(visit => maySeeVisit(me, visit)).length,
      isShare: isShared(customer),
      saleAvatar: personOf(customer.consultantId)?.avatar,
    }
  }
}

function visitPage(filter: VisitFilter & Paging, me: Me) {
  return pageOf(visibleVisits(me).filter(visit => matchesFilter(visit, filter)), filter, visitCard)
}
answer(visitList, visitPage)

function normalVisits(me: Me, cusId: string): Visit[] {
  const customer = customerOf(cusId)
  return visibleVisits(me).filter(({ customerId, special }) => customerId === customer?.id && !special)
}
answer(fetchNoSpecialVisitPageApi, ({ cusId, ...paging }, me) => pageOf(normalVisits(me, cusId), parsePaging(paging), visitCard))
answer(fetchUnbindVisitPageApi, ({ cusId, ...paging }, me) => {
  const unbound = normalVisits(me, cusId).filter(visit => !isRecorded(visit))
  return pageOf(unbound, parsePaging(paging), visitCard)
})

answer(boardVisit, ({ page, size, type, ...query }, me) => {
  const seen = new Set(visibleVisits(me))
  return pageOf(cockpitFigures(query, me).visits.filter(visit => seen.has(visit) && isCounted(visit, type)), { page, size }, visitCard)
})

/** The customers behind a figure. */
answerCockpit(customerRecord, (query, me) => pageOf(cockpitFigures(query, me).customers, query as Paging, customerCard(me)))

/** The user's customers, filtered and sorted by their latest visit. `cusStatus` is the stage that the customer has reached. */
function customerPage({ cusStatus, ...filter }: VisitFilter & Paging, me: Me) {
  const ownCustomerIds = new Set(customerBookOf(me).map(({ id }) => id))
  const seen = new Set<string>()
  const latest = visits.filter(({ customerId }) => ownCustomerIds.has(customerId) && !seen.has(customerId) && seen.add(customerId))
  const listed = latest.filter((visit) => {
    const customer = customerOf(visit.customerId)!
    const tags = tagsOf(customer)
    return matchesFilter(visit, filter)
      && passesFilter(cusStatus, toCusStatus(visitStage(customer)))
      && passesFilter(filter.portraitTypeIds, ...tags.map(tag => tag.split('-')[0]))
      && passesFilter(filter.portraitValueIds, ...tags)
  })
  return pageOf(listed, filter, ({ customerId }) => customerCard(me)(customerOf(customerId)!))
}
answer(customerList, customerPage)

function toRecordingText(id: string, key: string): RecordingText {
  const { userId, startTime, duration, transcriptList } = recordingOf(id)!
  const visit = visitOfRecording(id)
  const { name, phone, gender, customerAvatar } = visit ? toCustomerSummary(customerOf(visit.customerId)!) : {}
  const avatarOf = (id: string) => personOf(id)?.avatar
  return {
    id,
    startTime: formatTimestamp(startTime),
    duration,
    userHeadUrl: avatarOf(userId),
    splitTextList: transcriptList.filter(({ text }) => containsText(text, key)).slice(0, 3).map(({ text }) => ({ text })),
    userList: visit && [visit.userId, ...visit.assistantIds].map((id, at) => ({ userHeadUrl: avatarOf(id), hasMajor: at ? 0 : 1 })),
    visitId: visit?.id,
    customerName: name,
    customerPhone: phone,
    customerGender: gender,
    customerAvatar,
  }
}

function recordingPage({ searchKey, userIds, ...filter }: VisitFilter & Paging, me: Me) {
  const key = String(searchKey)
  const recordings = visibleRecordings(me).filter(recording => passesFilter(userIds, recording.userId)
    && inPeriod(recording.startTime, filter)
    && recording.transcriptList.some(({ text }) => containsText(text, key)))
  return pageOf(recordings, filter, ({ id }) => toRecordingText(id, key))
}
answer(audioSplitText, recordingPage)

answer(searchVisit, ({ searchKey, ...paging }, me) => visitPage({ searchKey, ...parsePaging(paging) }, me))
answer(searchCustomer, ({ searchKey, ...paging }, me) => customerPage({ searchKey, ...parsePaging(paging) }, me))
answer(searchVoice, ({ searchKey, ...paging }, me) => recordingPage({ searchKey, ...parsePaging(paging) }, me))

answer(audioUserTeamList, (_, { estateId }) => teamsOf(estateId))
answer(portraitTree, () => tagGroups)
