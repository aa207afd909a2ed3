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
import { pageOf, parsePaging } from '../../core/paging'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { customerOf, matchesNameOrPhone } from '../../customers/customers'
import { hitsOf, modelOf, RISKS } from '../../models/models'
import { countAccessEvents, hasPartnerLink, shares } from '../../sharing/shares'
import { visibleRecordings, visitsWithRecording } from '../../visits/visitAccess'
import { isValidHit } from '../../visits/visitFacts'
import { isAbnormal } from '../recordings'

const warnCount = (id: string) => hitsOf(id).filter(hit => isValidHit(hit) && modelOf(hit.modelId)!.modelCategory === RISKS).length

function countsOf(audioId: string) {
  return {
    shareNum: shares.filter(share => share.audioId === audioId).length,
    browseNum: countAccessEvents(1, { audioId }),
    receiveNum: countAccessEvents(2, { audioId }),
  }
}

const avatarOf = (id: string) => personOf(id)?.avatar

function summaryOf(recording: Recording, me: Me): RecordingSummary {
  const { id, startTime, duration, hasValid, invalidReason, status, userId } = recording
  const bound = visitsWithRecording(id)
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
    startTime: formatTimestamp(startTime),
    duration,
    hasValid,
    invalidReason,
    status,
    warnCount: warnCount(id),
    userHeadUrl: avatarOf(userId),
    userList: visit ? [visit.userId, ...visit.assistantIds].map((id, at) => ({ id, userHeadUrl: avatarOf(id), hasMajor: at ? 0 : 1 })) : [],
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

type FilterTest = (recording: Recording, wanted: any) => boolean
function involves(pick: (recording: Recording) => string[]): FilterTest {
  return (recording, ids: string[]) => pick(recording).some(id => ids.includes(id))
}
const isFilterSet = (wanted: unknown) => Array.isArray(wanted) ? wanted.length > 0 : wanted !== '' && wanted !== undefined

const filterTests: Record<keyof Omit<RecordingFilter, 'audioStatus'> | 'status' | 'searchKey', FilterTest> = {
  fromDate: ({ startTime }, from) => startTime >= toTime(from),
  toDate: ({ startTime }, to) => startTime < toTime(to) + 1000,
  hasValid: ({ hasValid }, wanted) => hasValid === Number(wanted),
  status: ({ status }, wanted) => status === Number(wanted),
  warn: ({ id }, wanted) => (warnCount(id) > 0) === (Number(wanted) === 1),
  visitGroup: ({ id }, wanted) => (visitsWithRecording(id).length > 1) === (Number(wanted) === 1),
  userList: involves(({ userId }) => [userId]),
  masterList: involves(({ id }) => visitsWithRecording(id).map(({ userId }) => userId)),
  deputyList: involves(({ id }) => visitsWithRecording(id).flatMap(({ assistantIds }) => assistantIds)),
  searchKey: ({ id }, key: string) => visitsWithRecording(id).some(({ customerId }) => matchesNameOrPhone(customerOf(customerId)!, key)),
}

answer(listApi, ({ page, size, ...filter }, me) => {
  const activeTests = Object.entries(filterTests).flatMap(([name, test]) => {
    const value = (filter as Record<string, unknown>)[name]
    return isFilterSet(value) ? [(recording: Recording) => test(recording, value)] : []
  })
  return pageFor(me, visibleRecordings(me).filter(recording => activeTests.every(test => test(recording))), { page, size })
})

answer(getList, (paging, me) => pageFor(me, visibleRecordings(me).filter(({ id }) => hasPartnerLink(id)), parsePaging(paging)))

const ABNORMAL = '10'

answer(boardAudio, ({ page, size, type, ...query }, me) => {
  const recordings = cockpitRecordings(query, me)
  return pageFor(me, type === ABNORMAL ? recordings.filter(isAbnormal) : recordings, { page, size })
})
