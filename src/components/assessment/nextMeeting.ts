import type { MeetingType, Procedure } from '@/api/assessmentMeeting'
import type { DizevId, TavoId } from '@/api/customerDetail'
import { entryTypes, fetchLastDizevSopApi, fetchSopStageApi } from '@/api/assessmentMeeting'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { withQuery } from '@/kit/query'

interface Discussed { tavoId: TavoId, customerId: DizevId }

/** `step`: the user can begin a meeting, go on with one, wait for its record, or read the record. */
export interface NextMeeting { step: 'begin' | 'goOn' | 'wait' | 'read', redirectUrl: string }

export const BUSY_RECORDING = '正在录音中，请关闭当前手机录音后进行盘客'

const pages = '/plapp-beta/guest-reception-sop'
const SETTLED = 3

interface MeetingParams { stage: number, visitId: string, sopId?: string }

/** A recorded meeting begins with a page that informs the user about the recording. */
function meetingPage(type: MeetingType, { tavoId, customerId }: Discussed, params: MeetingParams): string {
  const page = type === entryTypes.recorded ? 'splash' : 'index'
  return withQuery(`${pages}/${page}`, { id: tavoId, customerId, ...params, type })
}

/** The server's `stage` is the number of stages that are over. */
const isOver = (type: MeetingType, { stage, status }: Procedure) => stage >= 2 && (type === entryTypes.timed || status === SETTLED)

/** The next meeting about a customer, or the last one if it is not over. Undefined if no meeting is due (a toast says so), or if a request has failed. */
export async function nextMeeting(type: MeetingType, discussed: Discussed): Promise<NextMeeting | undefined> {
  const { tavoId } = discussed
  const last = await whileHere(fetchLastDizevSopApi({ tavoId, type }))
  if (!last || !succeeded(last))
    return
  if (last.data && !isOver(type, last.data)) {
    const { id: sopId, stage = 0, visitId } = last.data
    if (stage >= 2)
      return { step: stage === 2 ? 'wait' : 'read', redirectUrl: withQuery(`${pages}/record`, { id: sopId, tavoId }) }
    return { step: stage ? 'goOn' : 'begin', redirectUrl: meetingPage(type, discussed, { stage: stage + 1, visitId, sopId }) }
  }
  const next = await whileHere(fetchSopStageApi({ tavoId }))
  if (!next || !succeeded(next))
    return
  const { stage, bizId } = next.data ?? {}
  if (bizId)
    return { step: 'begin', redirectUrl: meetingPage(type, discussed, { stage: stage || 1, visitId: bizId }) }
  toast('无需盘客')
}
