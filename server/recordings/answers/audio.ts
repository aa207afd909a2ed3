import type { Me } from '../../account/sessions'
import type { Recording } from '../recordings'
import type { RecordingHits } from '@/api/audio'
import { speechDetailApi } from '@/api/analyticsDetail'
import { analysisCheck, appUploadApi, detailApi, nlpMark, speechDetail } from '@/api/audio'
import { fromDate, toTime } from '@/utils/date'
import { isManager, personOf } from '../../account/people'
import { answer, newId, refuse } from '../../core/http'
import { formatTimestamp } from '../../core/texts'
import { addRecording, hitFeedback, hits, hitsFor, transcribe } from '../../models/models'
import { regionAt } from '../../visits/cameras'
import { mayJudge, mayPlayPassages, mayPlayRecording } from '../../visits/visitAccess'
import { visitOfRecording } from '../../visits/visits'
import { createRecording, recordings } from '../recordings'
import { remarkCount } from '../remarks'

export function recordingFor(me: Me, id: string, isAllowed = mayPlayRecording): Recording {
  const recording = recordings.find(recording => recording.id === id)
  return recording && isAllowed(me, recording) ? recording : refuse('没有查看该录音的权限')
}

function hitFor(me: Me, hitId: string) {
  const hit = hits.find(hit => hit.hitId === hitId) ?? refuse('该片段不存在')
  return { hit, recording: recordingFor(me, hit.audioId, mayJudge) }
}

answer(detailApi, ({ id }, me) => {
  const { userId, estateId, url, startTime, ...recording } = recordingFor(me, id)
  const { name, avatar } = personOf(userId)!
  const visit = visitOfRecording(id)
  return {
    ...recording,
    startTime: formatTimestamp(startTime),
    endTime: formatTimestamp(startTime + recording.duration),
    fileUrl: { id, url },
    userName: name,
    userHeadUrl: avatar,
    userList: visit ? [visit.userId, ...visit.assistantIds].map(userId => ({ userId })) : [],
    transcriptList: recording.transcriptList.map(sentence => ({
      ...sentence,
      commentaryNum: remarkCount(id, sentence.beginTime),
      region: visit && regionAt(sentence.beginTime),
    })),
  }
})

type HitQuery = Partial<Record<'hitIdList' | 'audioIds' | 'fileIdList' | 'speechIdList', string[]>>
function findHits({ hitIdList, audioIds, fileIdList = audioIds, speechIdList }: HitQuery, me: Me): RecordingHits[] {
  const isAsked = (id: string, wanted?: string[]) => !wanted || wanted.includes(id)
  return recordings.filter(({ id }) => isAsked(id, fileIdList)).flatMap((recording) => {
    const { id, url } = recording
    const hits = hitsFor(me, id).filter(({ hitId, speechId }) => isAsked(hitId, hitIdList) && isAsked(speechId, speechIdList))
    return hits.length && mayPlayPassages(me, recording) ? [{ audioId: id, fileId: { id, audioId: id, url }, hitItemList: hits }] : []
  })
}
answer(speechDetail, findHits)
answer(speechDetailApi, findHits)

answer(nlpMark, ({ hitId, feedback }, me) => {
  hitFor(me, hitId)
  hitFeedback.set(`${me.userId} ${hitId}`, feedback)
  return null
})

answer(analysisCheck, ({ id, checkStatus }, me) => {
  const { hit, recording } = hitFor(me, id)
  if (!isManager(me, recording.estateId))
    refuse('没有风控审核的权限')
  hit.checkStatus = checkStatus
  return null
})

const TRANSCRIPTION_MS = 20000

/** A phone recording belongs to the project in which it was begun, even if the user has changed the project since. */
answer(appUploadApi, ({ recordTime, duration, fileUrl, ...begun }, { userId, person, ...session }) => {
  const { estateId = session.estateId } = begun
  if (!person.posts.some(({ estates }) => estates.some(estate => estate.estateId === estateId)))
    refuse('没有进入该项目的权限')
  // A phone that got no answer reports its recording again.
  if (recordings.some(({ url }) => url === fileUrl))
    return null
  const startTime = toTime(recordTime)
  const audioName = `手机录音 ${fromDate(startTime, 'MM-dd hh:mm')}`
  const source = { estateId, url: fileUrl, duration, status: 1, transcriptList: [] }
  const arrived = createRecording(newId(), audioName, userId, startTime, source)
  addRecording(arrived)
  setTimeout(transcribe, TRANSCRIPTION_MS, arrived).unref()
  return null
})
