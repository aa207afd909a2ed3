/*
 * Serves recordings with their transcripts and the marks users set on hits, the passages matched
 * to talk points. Every handler starts from the recordings of projects the user has a post in. A
 * hit carries no rights of its own: it is reached through the recording it belongs to. Feedback
 * and check results are written straight onto the shared hit objects, so later answers show them.
 */
import type { Me } from '../world/sessions'
import { analysisCheck, detailApi, nlpMark, speechDetail } from '@/api/audio'
import { answer, refuse } from '../http'
import { clock } from '../texts'
import { regionAt } from '../world/cameras'
import { hits } from '../world/models'
import { isManager, personOf } from '../world/people'
import { recordings } from '../world/recordings'
import { remarkCount } from '../world/remarks'
import { visitOfRecording } from '../world/visits'

/** The recordings of the projects in which the user works. */
const recordingsOf = ({ person }: Me) => recordings.filter(({ estateId }) => person.posts.some(({ estates }) => estates.some(estate => estate.estateId === estateId)))
export const recordingFor = (me: Me, id: string) => recordingsOf(me).find(recording => recording.id === id) ?? refuse('没有该录音的权限')

function hitFor(me: Me, hitId: string) {
  const hit = hits.find(hit => hit.hitId === hitId) ?? refuse('没有该片段')
  // Called only for its refusal, which has to come before the hit is handed out for changing.
  recordingFor(me, hit.audioId)
  return hit
}

answer(detailApi, ({ id }, me) => {
  // These fields are taken out so that the rest can be spread into the answer; the start time goes
  // back in as text.
  const { userId, estateId, url, startTime, ...recording } = recordingFor(me, id)
  const { name, avatar } = personOf(userId)!
  // A recording may belong to no visit; then the user list is empty and the sentences get no
  // region.
  const visit = visitOfRecording(id)
  return {
    ...recording,
    startTime: clock(startTime),
    endTime: clock(startTime + recording.duration),
    fileUrl: { id, url },
    userName: name,
    userHeadUrl: avatar,
    userList: visit ? [visit.userId, ...visit.assistantIds].map(userId => ({ userId })) : [],
    transcriptList: recording.transcriptList.map(sentence => ({ ...sentence, commentaryNum: remarkCount(id, sentence.beginTime), region: visit && regionAt(sentence.beginTime) })),
  }
})

answer(speechDetail, ({ hitIdList, audioIds, fileIdList = audioIds, speechIdList }, me) => recordingsOf(me).flatMap(({ id, url }) => {
  // A list that was not sent does not filter, but an empty one matches nothing. The file ids fall
  // back to audioIds when they are missing.
  const asked = hits.filter(({ hitId, audioId, speechId }) =>
    audioId === id && (fileIdList?.includes(id) ?? true) && (hitIdList?.includes(hitId) ?? true) && (speechIdList?.includes(speechId) ?? true))
  return asked.length ? [{ audioId: id, fileId: { id, audioId: id, url }, hitItemList: asked }] : []
}))

answer(nlpMark, ({ hitId, feedback }, me) => {
  hitFor(me, hitId).feedback = feedback
  return null
})

answer(analysisCheck, ({ id, checkStatus }, me) => {
  if (!isManager(me.post))
    refuse('没有风控审核的权限')
  // The id here is that of a hit. Being a manager is not enough: the recording must also be within
  // the user's projects.
  hitFor(me, id).checkStatus = checkStatus
  return null
})
