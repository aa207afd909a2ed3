import type { Customer } from '../customers/customers'
import type { Meeting } from './meetings'
import type { MeetingSound, PortraitChange, Procedure } from '@/api/assessmentMeeting'
import { entryTypes } from '@/api/assessmentMeeting'
import { formatAnswer } from '@/utils/answers'
import { personOf } from '../account/people'
import { uploads, uploadUrl } from '../core/files'
import { newId } from '../core/http'
import { profileFields } from '../customers/customerFields'
import { customerOf } from '../customers/customers'
import { sketchOf } from '../portrait/portrait'
import { joinSound } from '../recordings/joinSound'
import { createRecording } from '../recordings/recordings'
import { isOver } from './meetings'
import { answerIn, fieldOf, questionOf, replaceAnswer } from './tableAnswers'

const TRANSCRIPTION_MS = 10000
function isTranscribed(meeting: Meeting): boolean {
  const isWritable = meeting.type === entryTypes.recorded && isOver(meeting)
  return isWritable && Date.now() >= meeting.endTime + TRANSCRIPTION_MS
}

const customerIn = ({ customerId }: Meeting) => customerOf(customerId)!

/** Answers from the meeting that differ from the customer book, or that the book lacks. */
export function changesIn(meeting: Meeting): PortraitChange[] {
  const customer = customerIn(meeting)
  return profileFields.flatMap((field) => {
    const newAnswer = meeting.answersByField[field.id]
    const oldAnswer = formatAnswer(questionOf(customer, field))
    if (!newAnswer || newAnswer === oldAnswer)
      return []
    return [{ fieldId: field.id, fieldName: field.title, valueId: newAnswer, oldFieldValue: oldAnswer, newFieldValue: newAnswer }]
  })
}

/** Saves what was said about a field in the meeting as the customer's answer. */
export function saveMeetingAnswer(meeting: Meeting, fieldId: string): void {
  const field = fieldOf(fieldId)!
  const customer = customerIn(meeting)
  replaceAnswer(customer, { fieldId, ...answerIn({ ...customer.profile, [field.key]: meeting.answersByField[fieldId]! }, field) })
}

const [TRANSCRIBING, TRANSCRIBED, SETTLED] = [0, 2, 3]
export function statusOf(meeting: Meeting): number {
  if (!isTranscribed(meeting))
    return TRANSCRIBING
  return meeting.ignored || !changesIn(meeting).length ? SETTLED : TRANSCRIBED
}

export function procedureOf(meeting: Meeting): Procedure {
  const { id, stage, visitId } = meeting
  return { id, stage: stage + Number(isTranscribed(meeting)), status: statusOf(meeting), visitId }
}

/** What a manager and a consultant say to each other. */
function talkAbout({ name, profile: { purpose, rooms, budget, concerns } }: Customer, consultant: string): string[] {
  return [
    `${consultant}，我们来过一遍${name}这组客户。`,
    `好的。上次接待时，客户主要问的是${concerns[0] ?? '价格'}，我对着资料讲了一遍，也陪着看了样板间。`,
    `购房目的是${purpose || '自住'}，对吧？`,
    `对，倾向${rooms || '三房'}，之前说预算${budget || '还没定'}，这次听下来有些松动。`,
    '谁来做决定？',
    '客户说要回去再商量，我下次请家里人一起过来。',
    '那这周内约第二次看房，付款方案我来陪你讲。',
  ]
}

/** The model's summary and transcript of a meeting. They are kept, because they must not change when the customer's answers do. */
const written = new Map<string, { summary: string, talk: string[] }>()
function writtenOf(meeting: Meeting) {
  const customer = customerIn(meeting)
  const record = written.get(meeting.id) ?? {
    summary: `${sketchOf(customer)}\n策略：本周内邀约再次到访，由项目经理陪同讲解付款方案`,
    talk: talkAbout(customer, personOf(customer.consultantId)!.name),
  }
  written.set(meeting.id, record)
  return record
}
export const summaryOf = (meeting: Meeting) => isTranscribed(meeting) ? meeting.summary ?? writtenOf(meeting).summary : ''

/** The phone sends a recording for each stage of a meeting. They are joined when a user first opens the recording. */
const joined = new Map<string, string>()
function soundFileOf({ fileIds }: Meeting): string {
  const key = fileIds.join()
  if (!joined.has(key)) {
    const id = newId()
    uploads.set(id, joinSound(fileIds.map(id => uploads.get(id)!)))
    joined.set(key, id)
  }
  return uploadUrl(joined.get(key)!)
}

/** The meetings that exist at the start play the demo speech, like all recordings here. A meeting held since then plays what the phone has sent. */
export function soundOf(meeting: Meeting): MeetingSound {
  if (!meeting.fileIds.length) {
    const { url, duration, transcriptList } = createRecording(meeting.id, '', meeting.userId, meeting.startTime)
    return { fileUrl: url, duration: duration / 1000, transcriptList }
  }
  const lines = writtenOf(meeting).talk
  const each = meeting.seconds * 1000 / lines.length
  return {
    fileUrl: soundFileOf(meeting),
    duration: meeting.seconds,
    transcriptList: lines.map((text, at) => ({ text, beginTime: Math.round(at * each), endTime: Math.round((at + 1) * each) })),
  }
}
