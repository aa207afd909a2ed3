import type { Me } from '../../account/sessions'
import type { Customer } from '../../customers/customers'
import type { Visit } from '../visits'
import type { CustomerCard, RecordingText, VisitCard } from '@/api/visitList'
import { audioSplitText, audioUserTeamList, boardVisit, customerList, customerRecord, fetchNoSpecialVisitPageApi, fetchUnbindVisitPageApi, portraitTree, searchCustomer, searchVisit, searchVoice, visitList } from '@/api/visitList'
import { toTime } from '@/utils/date'
import { personOf } from '../../account/people'
import { teamsOf } from '../../account/teams'
import { answerCockpit, cockpitFigures } from '../../cockpit/cockpit'
import { answer } from '../../core/http'
import { numbers, pageOf } from '../../core/paging'
import { clock, holds, maskedPhone } from '../../core/texts'
import { isShared } from '../../customers/collaborations'
import { bookOf } from '../../customers/customerAccess'
import { visitStage } from '../../customers/customerFacts'
import { customerOf, isCalled } from '../../customers/customers'
import { inHundredths, scoreOfVisit } from '../../customers/serviceScores'
import { tagGroups, tagsOf } from '../../models/tagGroups'
import { recordingOf } from '../../recordings/recordings'
import { maySeeVisit, recordingsSeenBy, visitsSeenBy } from '../sight'
import { analysisState, demandRate, executionRate, interactionRate, isCounted, warnCount } from '../visitFacts'
import { isRecorded, minutesOf, visitOfRecording, visits } from '../visits'

const stage = (order: number) => 30 + Math.min(order, 5)

// ── What is asked for ───────────────────────────────────────────────────────

type Asked = Record<string, any>
interface Paging { page: number, size: number }

/** Whether a filter lets a value pass. If nothing is chosen, all values pass. The app sends codes as numbers or as texts. */
function among(chosen: unknown, ...own: unknown[]) {
  const wanted = [chosen ?? ''].flat().map(String).filter(Boolean)
  return !wanted.length || own.some(value => wanted.includes(String(value)))
}
function inPeriod(time: number, { startTime, endTime }: Asked): boolean {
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
function isInRanges(visit: Visit, asked: Asked): boolean {
  return ranges.every(({ low, high, whole, read, isBand }) => {
    const [from, to] = [Number(asked[low] ?? 0), Number(asked[high] ?? whole)]
    if (from <= 0 && to >= whole)
      return true
    const value = isRecorded(visit) ? read(visit) : -1
    return value >= from && (to >= whole || value < to || (value === to && !isBand))
  })
}

function isAsked(visit: Visit, asked: Asked): boolean {
  const customer = customerOf(visit.customerId)!
  const { aiIntent, deal, consultantId } = customer
  return inPeriod(visit.startTime, asked)
    && (!asked.searchKey || isCalled(customer, asked.searchKey))
    && among(asked.visitSpecial, visit.special ? 1 : 0)
    && among(asked.intentLevelAi, aiIntent)
    && among(asked.cusStatus, stage(visit.order))
    && among(asked.dealStatuses, deal)
    && among(asked.hasAudio, isRecorded(visit))
    && among(asked.ownerConsultantIds, consultantId)
    && among(asked.majorUserIds, visit.userId)
    && among(asked.minorUserIds, ...visit.assistantIds)
    && among(asked.hasWarn, warnCount(visit) > 0)
    && among(asked.status, analysisState(visit))
    && isInRanges(visit, asked)
}

// ── What is shown ───────────────────────────────────────────────────────────

function shown({ id, name, phone, gender, avatar, aiIntent, deal }: Customer) {
  return { id, name, phone: maskedPhone(phone), gender, customerAvatar: avatar, intentLevelAi: aiIntent, hasDeal: deal }
}

export function visitCard(visit: Visit): VisitCard {
  return {
    customer: shown(customerOf(visit.customerId)!),
    visit: {
      id: visit.id,
      visitTime: clock(visit.startTime),
      visitSpecial: visit.special ? 1 : 0,
      cusStatus: stage(visit.order),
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

/** The number of visits is that of the list behind the card. */
function customerCard(me: Me) {
  return (customer: Customer): CustomerCard => {
    const own = visits.filter(({ customerId }) => customerId === customer.id)
    return {
      ...shown(customer),
      lastVisitTime: clock(own[0]!.startTime),
      cusStatus: stage(visitStage(customer)),
      visitCount: own.filter(visit => maySeeVisit(me, visit)).length,
      isShare: isShared(customer),
      saleAvatar: personOf(customer.consultantId)?.avatar,
    }
  }
}

const visitPage = (asked: Asked & Paging, me: Me) => pageOf(visitsSeenBy(me).filter(visit => isAsked(visit, asked)), asked, visitCard)
answer(visitList, visitPage)

function normalVisits(me: Me, cusId: string): Visit[] {
  const customer = customerOf(cusId)
  return visitsSeenBy(me).filter(({ customerId, special }) => customerId === customer?.id && !special)
}
answer(fetchNoSpecialVisitPageApi, ({ cusId, ...asked }, me) => pageOf(normalVisits(me, cusId), numbers(asked), visitCard))
answer(fetchUnbindVisitPageApi, ({ cusId, ...asked }, me) => {
  const unbound = normalVisits(me, cusId).filter(visit => !isRecorded(visit))
  return pageOf(unbound, numbers(asked), visitCard)
})

answer(boardVisit, ({ page, size, type, ...query }, me) => {
  const seen = new Set(visitsSeenBy(me))
  return pageOf(cockpitFigures(query, me).visits.filter(visit => seen.has(visit) && isCounted(visit, type)), { page, size }, visitCard)
})

/** The customers behind a figure. */
answerCockpit(customerRecord, (query, me) => pageOf(cockpitFigures(query, me).customers, query as Paging, customerCard(me)))

/** The user's customers, filtered and sorted by their latest visit. `cusStatus` is the stage that the customer has reached. */
function customerPage({ cusStatus, ...asked }: Asked & Paging, me: Me) {
  const own = new Set(bookOf(me).map(({ id }) => id))
  const seen = new Set<string>()
  const latest = visits.filter(({ customerId }) => own.has(customerId) && !seen.has(customerId) && seen.add(customerId))
  const found = latest.filter((visit) => {
    const customer = customerOf(visit.customerId)!
    const tags = tagsOf(customer)
    return isAsked(visit, asked)
      && among(cusStatus, stage(visitStage(customer)))
      && among(asked.portraitTypeIds, ...tags.map(tag => tag.split('-')[0]))
      && among(asked.portraitValueIds, ...tags)
  })
  return pageOf(found, asked, ({ customerId }) => customerCard(me)(customerOf(customerId)!))
}
answer(customerList, customerPage)

function textOf(id: string, key: string): RecordingText {
  const { userId, startTime, duration, transcriptList } = recordingOf(id)!
  const visit = visitOfRecording(id)
  const { name, phone, gender, customerAvatar } = visit ? shown(customerOf(visit.customerId)!) : {}
  const face = (id: string) => personOf(id)?.avatar
  return {
    id,
    startTime: clock(startTime),
    duration,
    userHeadUrl: face(userId),
    splitTextList: transcriptList.filter(({ text }) => holds(text, key)).slice(0, 3).map(({ text }) => ({ text })),
    userList: visit && [visit.userId, ...visit.assistantIds].map((id, at) => ({ userHeadUrl: face(id), hasMajor: at ? 0 : 1 })),
    visitId: visit?.id,
    customerName: name,
    customerPhone: phone,
    customerGender: gender,
    customerAvatar,
  }
}

function recordingPage({ searchKey, userIds, ...asked }: Asked & Paging, me: Me) {
  const key = String(searchKey)
  const found = recordingsSeenBy(me).filter(recording => among(userIds, recording.userId)
    && inPeriod(recording.startTime, asked)
    && recording.transcriptList.some(({ text }) => holds(text, key)))
  return pageOf(found, asked, ({ id }) => textOf(id, key))
}
answer(audioSplitText, recordingPage)

answer(searchVisit, ({ searchKey, ...paging }, me) => visitPage({ searchKey, ...numbers(paging) }, me))
answer(searchCustomer, ({ searchKey, ...paging }, me) => customerPage({ searchKey, ...numbers(paging) }, me))
answer(searchVoice, ({ searchKey, ...paging }, me) => recordingPage({ searchKey, ...numbers(paging) }, me))

answer(audioUserTeamList, (_, { estateId }) => teamsOf(estateId))
answer(portraitTree, () => tagGroups)
