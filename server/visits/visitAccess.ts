import type { Me } from '../account/sessions'
import type { Recording } from '../recordings/recordings'
import type { Visit } from './visits'
import { findAssignment, isManager } from '../account/people'
import { mayEditCustomer, maySeeCustomer } from '../customers/customerAccess'
import { customerOf } from '../customers/customers'
import { recordings } from '../recordings/recordings'
import { visits } from './visits'

/** Who may see visits and play their recordings. */

export const isReceivedBy = ({ userId, assistantIds }: Visit, id: string) => userId === id || assistantIds.includes(id)

export const visitsWithRecording = (recordingId: string) => visits.filter(({ recordingIds }) => recordingIds.includes(recordingId))

/** Managers see the visits of their projects, consultants those that they received. */
export function maySeeVisit(me: Me, visit: Visit): boolean {
  const received = isReceivedBy(visit, me.userId) && findAssignment(me.post, visit.estateId) !== undefined
  return received || isManager(me, visit.estateId)
}

export const visibleVisits = (me: Me) => visits.filter(visit => visit.estateId === me.estateId && maySeeVisit(me, visit))

/** Who may judge a recording, mark it as invalid and find it in lists: people who took part in the reception, and the project's managers. */
export function mayJudge(me: Me, { id, userId, estateId }: Recording) {
  const tookPart = () => userId === me.userId || visitsWithRecording(id).some(visit => isReceivedBy(visit, me.userId))
  return isManager(me, estateId) || (findAssignment(me.post, estateId) !== undefined && tookPart())
}

function testCustomer(id: string, test: typeof mayEditCustomer, me: Me): boolean {
  return visitsWithRecording(id).some(({ customerId }) => test(me, customerOf(customerId)!))
}

/** Who may hear a whole recording: also people who may edit the customer of one of its visits. */
export const mayPlayRecording = (me: Me, recording: Recording) => mayJudge(me, recording) || testCustomer(recording.id, mayEditCustomer, me)
/** Who may hear single passages, as a customer's page plays them: also people who may only view the customer. */
export const mayPlayPassages = (me: Me, recording: Recording) => mayJudge(me, recording) || testCustomer(recording.id, maySeeCustomer, me)

/** The newest first. */
export function visibleRecordings(me: Me) {
  return recordings
    .filter(recording => recording.estateId === me.estateId && mayJudge(me, recording))
    .sort((a, b) => b.startTime - a.startTime)
}
