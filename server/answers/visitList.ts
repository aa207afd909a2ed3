import type { Customer } from '../world/customers'
import type { Me } from '../world/sessions'
import type { Visit } from '../world/visits'
import type { CustomerCard, RecordingText, VisitCard } from '@/api/visitList'
import { audioSplitText, audioUserTeamList, boardVisit, customerList, portraitTree, visitList } from '@/api/visitList'
import { toTime } from '@/utils/date'
import { answer } from '../http'
import { pageOf } from '../paging'
import { clock, maskedPhone } from '../texts'
import { customerOf, customers } from '../world/customers'
import { isManager, personOf } from '../world/people'
import { recordings } from '../world/recordings'
import { tagGroups, tagsOf } from '../world/tagGroups'
import { teamsOf } from '../world/teams'
import { demandRate, executionRate, interactionRate, warnCount } from '../world/visitFacts'
import { minutesOf, visitOfRecording, visits } from '../world/visits'

/** Managers see their project, consultants their own work. */
const visitsFor = ({ post, userId, estateId }: Me) => visits.filter(visit => visit.estateId === estateId && (isManager(post) || [visit.userId, ...visit.assistantIds].includes(userId)))
const customersFor = ({ post, userId, estateId }: Me) => customers.filter(customer => customer.estateId === estateId && (isManager(post) || customer.consultantId === userId))

const stage = (order: number) => 30 + Math.min(order, 5)
const statusOf = ({ recordingIds }: Visit) => recordings.find(({ id }) => id === recordingIds[0])?.status

// ── What is asked for ───────────────────────────────────────────────────────

type Asked = Record<string, any>

/** Nothing chosen lets all pass. Codes come as numbers and as texts. */
function among(chosen: unknown, ...own: unknown[]) {
  const wanted = [chosen ?? ''].flat().map(String).filter(Boolean)
  return !wanted.length || own.some(value => wanted.includes(String(value)))
}
const within = (value: number, from: unknown = 0, to: unknown = Infinity) => value >= Number(from) && value <= Number(to)
const inPeriod = (time: number, { startTime, endTime }: Asked) => (!startTime || time >= toTime(startTime)) && (!endTime || time <= toTime(endTime))

function isAsked(visit: Visit, asked: Asked): boolean {
  const { aiIntent, deal, consultantId, name, phone } = customerOf(visit.customerId)!
  return inPeriod(visit.startTime, asked)
    && (!asked.searchKey || [name, phone].some(text => text.includes(asked.searchKey)))
    && among(asked.visitSpecial, visit.special ? 1 : 0)
    && among(asked.intentLevelAi, aiIntent)
    && among(asked.cusStatus, stage(visit.order))
    && among(asked.dealStatuses, deal)
    && among(asked.hasWarn, warnCount(visit) > 0)
    && among(asked.hasAudio, visit.recordingIds.length > 0)
    && among(asked.status, statusOf(visit))
    && among(asked.ownerConsultantIds, consultantId)
    && among(asked.majorUserIds, visit.userId)
    && among(asked.minorUserIds, ...visit.assistantIds)
    && within(executionRate(visit), asked.compRateMIN, asked.compRateMAX)
    && within(visit.score, asked.serviceScoreMin, asked.serviceScoreMax)
    && within(minutesOf(visit), asked.visitTimerMin, asked.visitTimerMax)
    && within(demandRate(visit), asked.demandRateMin, asked.demandRateMax)
    && within(interactionRate(visit), asked.interactionRateMin, asked.interactionRateMax)
}

// ── What is shown ───────────────────────────────────────────────────────────

function shown({ id, name, phone, gender, avatar, aiIntent, deal }: Customer) {
  return { id, name, phone: maskedPhone(phone), gender, customerAvatar: avatar, intentLevelAi: aiIntent, hasDeal: deal }
}

function visitCard(visit: Visit): VisitCard {
  return {
    customer: shown(customerOf(visit.customerId)!),
    visit: {
      id: visit.id,
      visitTime: clock(visit.startTime),
      visitSpecial: visit.special ? 1 : 0,
      cusStatus: stage(visit.order),
      warnCount: warnCount(visit),
      serviceScore: visit.recordingIds.length ? visit.score * 100 : -1,
      audioCount: visit.recordingIds.length,
      analyzeStatus: statusOf(visit),
      compRate: executionRate(visit),
      majorSaleUser: { avatar: personOf(visit.userId)?.avatar },
    },
  }
}

function customerCard(customer: Customer): CustomerCard {
  const own = visits.filter(({ customerId }) => customerId === customer.id)
  return { ...shown(customer), lastVisitTime: clock(own[0]!.startTime), cusStatus: stage(own.length), visitCount: own.length, saleAvatar: personOf(customer.consultantId)?.avatar }
}

answer(visitList, (asked, me) => pageOf(visitsFor(me).filter(visit => isAsked(visit, asked)), asked, visitCard))

/** Which visits a figure of the dashboards counts, by its type; types that are not here count them all. */
const figures: Record<string, (visit: Visit) => boolean> = {
  2: ({ order }) => order === 1,
  3: ({ order }) => order === 2,
  4: ({ order }) => order > 2,
  5: ({ special }) => Boolean(special),
  8: ({ assistantIds }) => !assistantIds.length,
}

/** A page's query says what is asked for: lists come as one text. */
answer(boardVisit, ({ type, userId, teamIds, startTime, endTime, ...paging }, me) => {
  const teams = teamsOf(me.estateId).filter(({ teamId }) => String(teamIds).split(',').includes(teamId))
  const isInTeam = (visit: Visit) => !teamIds || teams.some(({ userInfoList }) => userInfoList.some(({ userId }) => userId === visit.userId))
  const counts = figures[String(type)] ?? (() => true)
  return pageOf(visitsFor(me).filter(visit => inPeriod(visit.startTime, { startTime, endTime }) && among(userId, visit.userId) && isInTeam(visit) && counts(visit)), paging, visitCard)
})

/** Filtered by their latest visit, which also gives the order. */
answer(customerList, (asked, me) => {
  const own = new Set(customersFor(me).map(({ id }) => id))
  const seen = new Set<string>()
  const latest = visits.filter(({ customerId }) => own.has(customerId) && !seen.has(customerId) && seen.add(customerId))
  const found = latest.filter((visit) => {
    const tags = tagsOf(customerOf(visit.customerId)!)
    return isAsked(visit, asked)
      && among(asked.portraitTypeIds, ...tags.map(tag => tag.split('-')[0]))
      && among(asked.portraitValueIds, ...tags)
  })
  return pageOf(found, asked, ({ customerId }) => customerCard(customerOf(customerId)!))
})

function textOf(id: string, key: string): RecordingText {
  const { userId, startTime, duration, transcriptList } = recordings.find(recording => recording.id === id)!
  const visit = visitOfRecording(id)
  const { name, phone, gender, customerAvatar } = visit ? shown(customerOf(visit.customerId)!) : {}
  const face = (id: string) => personOf(id)?.avatar
  return {
    id,
    startTime: clock(startTime),
    duration,
    userHeadUrl: face(userId),
    splitTextList: transcriptList.filter(({ text }) => text.includes(key)).slice(0, 3).map(({ text }) => ({ text })),
    userList: visit && [visit.userId, ...visit.assistantIds].map((id, at) => ({ userHeadUrl: face(id), hasMajor: at ? 0 : 1 })),
    visitId: visit?.id,
    customerName: name,
    customerPhone: phone,
    customerGender: gender,
    customerAvatar,
  }
}

answer(audioSplitText, ({ searchKey, userIds, ...asked }, { post, userId, estateId }) => {
  const key = String(searchKey)
  const found = recordings.filter(recording => recording.estateId === estateId
    && (isManager(post) || recording.userId === userId)
    && among(userIds, recording.userId)
    && inPeriod(recording.startTime, asked)
    && recording.transcriptList.some(({ text }) => text.includes(key)))
  return pageOf(found.sort((a, b) => b.startTime - a.startTime), asked, ({ id }) => textOf(id, key))
})

answer(audioUserTeamList, (_, { estateId }) => teamsOf(estateId))
answer(portraitTree, () => tagGroups)
