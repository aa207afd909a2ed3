import type { Me } from '../account/sessions'
import type { Recording } from '../recordings/recordings'
import type { Visit } from './visits'
import type { Consultant, GroupedVisit, VisitAudio } from '@/api/visit'
import { personOf } from '../account/people'
import { refuse } from '../core/http'
import { formatTimestamp, maskedPhone } from '../core/texts'
import { customerOf } from '../customers/customers'
import { maySeeVisit, visitsWithRecording } from './visitAccess'
import { visitOf, visits } from './visits'

/** What several answers contain about a visit, and who may request it. */

export function visitFor(me: Me, id: string): Visit {
  const visit = visitOf(id) ?? refuse('该来访单不存在')
  return maySeeVisit(me, visit) ? visit : refuse('您不是该客户的顾问，无权查看客户数据')
}

export function visitsSharingRecording(visit: Visit): Visit[] {
  return visits.filter(other => other !== visit && other.recordingIds.some(id => visit.recordingIds.includes(id)))
}

export function consultant(userId: string): Consultant {
  const { id, name, avatar } = personOf(userId)!
  return { id, name, avatar }
}

/** `visitId`: the visit for which the recording is listed. */
export function audioRecord({ id, audioName, userId, startTime, duration, hasValid, status }: Recording, visitId = ''): VisitAudio {
  return {
    id,
    name: audioName,
    fileId: { name: `${audioName}.mp3` },
    hasValid,
    status,
    user: { avatar: personOf(userId)!.avatar },
    startTime: formatTimestamp(startTime),
    endTime: formatTimestamp(startTime + duration),
    duration,
    otherVisitCount: visitsWithRecording(id).filter(visit => visit.id !== visitId).length,
  }
}

export function groupedVisit(me: Me, visit: Visit): GroupedVisit {
  const { name, phone, gender, avatar } = customerOf(visit.customerId)!
  return {
    visitId: visit.id,
    name,
    phone: maskedPhone(phone),
    gender,
    customerAvatar: avatar,
    userAvatar: personOf(visit.userId)!.avatar,
    hasManageUser: maySeeVisit(me, visit),
    visitTime: formatTimestamp(visit.startTime),
    visitSpecial: Number(Boolean(visit.special)),
    visitCount: visit.order,
  }
}
