import type { Me } from '../../account/sessions'
import type { Recording } from '../recordings'
import type { PageOf } from '@/api/page'
import type { GroupVisit, RecordingFilter, RecordingSummary } from '@/api/recordingList'
import { getList } from '@/api/link'
import { boardAudio, listApi } from '@/api/recordingList'
import { toTime } from '@/utils/date'
import { isManager, personOf } from '../../account/people'
import { cockpitRecordings } from '../../cockpit/cockpit'
import { answer } from '../../core/http'
import { numbers, pageOf } from '../../core/paging'
import { clock, maskedPhone } from '../../core/texts'
import { customerOf, isCalled } from '../../customers/customers'
import { hitsOf, modelOf, RISKS } from '../../models/models'
import { countOf, hasPartnerLink, shares } from '../../sharing/shares'
import { recordingsSeenBy, visitsWith } from '../../visits/sight'
import { counts } from '../../visits/visitFacts'
import { isOdd } from '../recordings'

const warnCount = (id: string) => hitsOf(id).filter(hit => counts(hit) && modelOf(hit.modelId)!.modelCategory === RISKS).length

function countsOf(audioId: string) {
  return {
    shareNum: shares.filter(share => share.audioId === audioId).length,
    browseNum: countOf(1, { audioId }),
    receiveNum: countOf(2, { audioId }),
  }
}

const faceOf = (id: string) => personOf(id)?.avatar

function summaryOf(recording: Recording, me: Me): RecordingSummary {
  const { id, startTime, duration, hasValid, invalidReason, status, userId } = recording
  const bound = visitsWith(id)
  const [visit] = bound
  const customer = visit && customerOf(visit.customerId)
  const counts = countsOf(id)
  const hasBindVisitGroup = bound.length > 1
  const group = bound.map(({ id: visitId, customerId, userId, assistantIds }): GroupVisit => {
    const { name, phone, gender, avatar } = customerOf(customerId)!
    const person = (id: string) => ({ name: personOf(id)?.name ?? '' })
    return {
      audioId: id,
      visitId,
      name,
      phone: maskedPhone(phone),
      hasManageUser: userId === me.userId || isManager(me),
      gender,
      customerAvatar: avatar,
      user: person(userId),
      assistUserList: assistantIds.map(person),
      status,
      ...counts,
    }
  })
  return {
    id,
    startTime: clock(startTime),
    duration,
    hasValid,
    invalidReason,
    status,
    warnCount: warnCount(id),
    userHeadUrl: faceOf(userId),
    userList: visit ? [visit.userId, ...visit.assistantIds].map((id, at) => ({ id, userHeadUrl: faceOf(id), hasMajor: at ? 0 : 1 })) : [],
    hasBindVisitGroup,
    ...hasBindVisitGroup && { visitCustomerList: group },
    ...customer && !hasBindVisitGroup && {
      visitId: visit.id,
      customerName: customer.name,
      customerPhone: maskedPhone(customer.phone),
      customerAvatar: customer.avatar,
      gender: customer.gender,
    },
    ...counts,
  }
}

function pageFor(me: Me, found: Recording[], paging: { page: number, size: number }): PageOf<RecordingSummary> {
  return pageOf(found, paging, recording => summaryOf(recording, me))
}

type Test = (recording: Recording, wanted: any) => boolean
function involves(pick: (recording: Recording) => string[]): Test {
  return (recording, ids: string[]) => pick(recording).some(id => ids.includes(id))
}
const isAsked = (wanted: unknown) => Array.isArray(wanted) ? wanted.length > 0 : wanted !== '' && wanted !== undefined

const tests: Record<keyof Omit<RecordingFilter, 'audioStatus'> | 'status' | 'searchKey', Test> = {
  fromDate: ({ startTime }, from) => startTime >= toTime(from),
  toDate: ({ startTime }, to) => startTime < toTime(to) + 1000,
  hasValid: ({ hasValid }, wanted) => hasValid === Number(wanted),
  status: ({ status }, wanted) => status === Number(wanted),
  warn: ({ id }, wanted) => (warnCount(id) > 0) === (Number(wanted) === 1),
  visitGroup: ({ id }, wanted) => (visitsWith(id).length > 1) === (Number(wanted) === 1),
  userList: involves(({ userId }) => [userId]),
  masterList: involves(({ id }) => visitsWith(id).map(({ userId }) => userId)),
  deputyList: involves(({ id }) => visitsWith(id).flatMap(({ assistantIds }) => assistantIds)),
  searchKey: ({ id }, key: string) => visitsWith(id).some(({ customerId }) => isCalled(customerOf(customerId)!, key)),
}

answer(listApi, ({ page, size, ...filter }, me) => {
  const asked = Object.entries(tests).flatMap(([name, test]) => {
    const wanted = (filter as Record<string, unknown>)[name]
    return isAsked(wanted) ? [(recording: Recording) => test(recording, wanted)] : []
  })
  return pageFor(me, recordingsSeenBy(me).filter(recording => asked.every(test => test(recording))), { page, size })
})

answer(getList, (paging, me) => pageFor(me, recordingsSeenBy(me).filter(({ id }) => hasPartnerLink(id)), numbers(paging)))

const ODD = '10'

answer(boardAudio, ({ page, size, type, ...query }, me) => {
  const found = cockpitRecordings(query, me)
  return pageFor(me, type === ODD ? found.filter(isOdd) : found, { page, size })
})
