import type { Customer } from '../customers/customers'
import type { Visit } from '../visits/visits'
import type { MeetingType } from '@/api/assessmentMeeting'
import { entryTypes } from '@/api/assessmentMeeting'
import { DAY, HOUR } from '@/utils/date'
import { newId } from '../core/http'
import { choices, customerOf, customers, decidersOf } from '../customers/customers'
import { visitsBy } from '../customers/customerVisits'
import { assessmentsOf } from './assessments'

/** A manager and a consultant discuss one customer: first the last reception, then what is known about the customer. */
export interface Meeting {
  id: string
  type: MeetingType
  customerId: string
  visitId: string
  /** Who leads the meeting. */
  userId: string
  startTime: number
  /** `stage`: how many of the two stages are over; `endTime`: when the last of them ended. */
  stage: number
  endTime: number
  seconds: number
  /** What the phone recorded, a file for each stage. */
  fileIds: string[]
  /** The summary as a user has edited it; without it, the model's summary is shown. */
  summary?: string
  /** What was said of the customer, by the field's id. */
  answersByField: Record<string, string>
  /** A user has closed the notice about answers that differ from the customer book. */
  ignored: boolean
}

export const meetings: Meeting[] = []

const STAGE_COUNT = 2
export const isOver = ({ stage }: Meeting) => stage >= STAGE_COUNT

export const meetingOf = (id: string) => meetings.find(meeting => meeting.id === id)
/** The newest first. */
export function meetingsOn({ id }: Customer): Meeting[] {
  return meetings.filter(({ customerId }) => customerId === id).sort((a, b) => b.startTime - a.startTime)
}

/** The visit that the next meeting would discuss. */
export const visitToDiscuss = (customer: Customer): Visit | undefined => visitsBy(customer).filter(({ special }) => !special).at(-1)

const SIGNED = 3

/** A meeting is due when the customer may still buy and the consultant has completed the table. */
export function isMeetingDue(customer: Customer, visit: Visit): boolean {
  const isPromising = ['A', 'B'].includes(customer.intent) && customer.deal < SIGNED
  const isComplete = assessmentsOf(customer).some(assessment => assessment.visit === visit && assessment.status === 1)
  const wasHeld = meetings.some(meeting => meeting.visitId === visit.id && isOver(meeting))
  return isPromising && isComplete && visit === visitToDiscuss(customer) && !wasHeld
}

/** In the demo, every recorded meeting names a different budget and a different decision maker than the customer book. */
function createDemoAnswers({ profile }: Customer): Record<string, string> {
  const beside = (all: readonly string[], held: string) => all[all.indexOf(held) + 1] ?? all.at(-2)!
  return { tag_budget: beside(choices.budget, profile.budget), tag_decides: beside(decidersOf(profile), profile.decides) }
}

export function startMeeting({ id: customerId }: Customer, begun: Pick<Meeting, 'type' | 'visitId' | 'userId'>): Meeting {
  const meeting: Meeting = {
    ...begun,
    id: newId(),
    customerId,
    startTime: Date.now(),
    stage: 0,
    endTime: 0,
    seconds: 0,
    fileIds: [],
    answersByField: {},
    ignored: false,
  }
  meetings.push(meeting)
  return meeting
}

/** A phone may report the end of a stage twice: the stage and its recording count once. */
export function endStage(meeting: Meeting, { stage, seconds, fileId }: { stage: number, seconds: number, fileId: string }): void {
  if (fileId && !meeting.fileIds.includes(fileId))
    meeting.fileIds.push(fileId)
  meeting.seconds = Math.max(meeting.seconds, seconds)
  if (stage <= meeting.stage)
    return
  Object.assign(meeting, { stage, endTime: Date.now() })
  if (meeting.type === entryTypes.recorded && isOver(meeting))
    meeting.answersByField = createDemoAnswers(customerOf(meeting.customerId)!)
}

// ── Meetings of the last days ───────────────────────────────────────────────

/** One ended after its first stage, one is unread, one is settled, and one was not recorded. */
const demoMeetings: { type: MeetingType, stage: number, minutes: number, ignored?: true }[] = [
  { type: entryTypes.recorded, stage: 1, minutes: 6 },
  { type: entryTypes.recorded, stage: 2, minutes: 14 },
  { type: entryTypes.recorded, stage: 2, minutes: 9, ignored: true },
  { type: entryTypes.timed, stage: 2, minutes: 21 },
]
const discussed = customers
  .filter(({ estateId, consultantId }) => estateId === '501' && consultantId === '101')
  .filter(({ valid, dizevId, zeVovozId }) => valid && dizevId && zeVovozId)
  .flatMap((customer) => {
    const visit = visitToDiscuss(customer)
    return visit?.recordingIds.length && visit.startTime < Date.now() - 3 * DAY ? [{ customer, visit }] : []
  })
  .sort((a, b) => b.visit.startTime - a.visit.startTime)

demoMeetings.forEach(({ type, stage, minutes, ignored = false }, at) => {
  const { customer, visit } = discussed[at]!
  const meeting = startMeeting(customer, { type, visitId: visit.id, userId: '104' })
  endStage(meeting, { stage, seconds: minutes * 60, fileId: '' })
  const startTime = visit.endTime + (20 + at) * HOUR
  Object.assign(meeting, { id: String(7001 + at), ignored, startTime, endTime: startTime + minutes * 60000 })
})
