import type { Me } from '../../account/sessions'
import type { Recording } from '../recordings'
import type { TalkPointHits, Writer } from '@/api/recording'
import { commentaryDetailInfo, commentarySave, commentaryTextList, commentaryUserAuth, commentaryUserAuthList, editAudioApi, getAudioApi, getPortraitApi, nlpResultApi } from '@/api/recording'
import { fromDate } from '@/utils/date'
import { personOf, staffIn } from '../../account/people'
import { assessmentBy } from '../../assessment/assessments'
import { passageOf } from '../../assessment/recalls'
import { card, openButton, rows } from '../../chat/cards'
import { notify } from '../../chat/notify'
import { answer, newId, refuse } from '../../core/http'
import { profileFields } from '../../customers/customerFields'
import { dimensionsOf, hits, hitsFor, modelsOf, talkPointOf } from '../../models/models'
import { mayJudge, mayPlayPassages, mayPlayRecording } from '../../visits/visitAccess'
import { recordings } from '../recordings'
import { threads, threadsOf } from '../remarks'
import { recordingFor } from './audio'

/** The recordings before and after this one, of the same consultant. */
answer(getAudioApi, ({ audioId }, me) => {
  const { userId, estateId } = recordingFor(me, audioId)
  const consultantRecordings = recordings
    .filter(recording => recording.userId === userId && recording.estateId === estateId && mayPlayRecording(me, recording))
    .sort((a, b) => a.startTime - b.startTime)
  const at = consultantRecordings.findIndex(({ id }) => id === audioId)
  return { pre: consultantRecordings[at - 1]?.id ?? 0, next: consultantRecordings[at + 1]?.id ?? 0 }
})

answer(editAudioApi, ({ id, hasValid, invalidReason }, me) => {
  Object.assign(recordingFor(me, id, mayJudge), { hasValid: Number(hasValid), invalidReason })
  return null
})

// ── What the analysis found ─────────────────────────────────────────────────

function pointIn(me: Me, audioId: string, speechId: string): TalkPointHits {
  return { id: speechId, name: talkPointOf(speechId)!.name, hitItemList: hitsFor(me, audioId).filter(hit => hit.speechId === speechId) }
}

answer(nlpResultApi, ({ id }, me) => {
  recordingFor(me, id)
  return modelsOf(me.tenantId).map(({ id: modelId, modelName, modelCategory }) => ({
    modelCategory,
    modelId,
    modelName,
    modelVersion: '',
    child: dimensionsOf(modelId).map(({ name, speechIds }) => ({ name, child: speechIds.map(speechId => pointIn(me, id, speechId)) })),
  }))
})

/** The passages that prove an answer. For an answer in an assessment table, this is what the customer said; otherwise, the hits of the talk point `valueId`. */
answer(getPortraitApi, ({ valueId, bizId, messageId = '' }, me) => {
  const [assessment, field] = [assessmentBy(messageId), profileFields.find(({ id }) => id === bizId)]
  if (assessment && field) {
    const passage = passageOf(assessment, field)
    return passage && recordingFor(me, passage.audioId) ? [passage] : []
  }
  const { name, modelId } = talkPointOf(valueId) ?? refuse('该评估项不存在')
  const heard = new Set(hits.filter(({ speechId }) => speechId === valueId).map(({ audioId }) => audioId))
  return recordings.filter(recording => heard.has(recording.id) && recording.estateId === me.estateId && mayPlayPassages(me, recording))
    .map(({ id: audioId }) => ({ ...pointIn(me, audioId, valueId), audioId, val: name, modelId }))
})

// ── Remarks ─────────────────────────────────────────────────────────────────

function writer(userId: string): Writer {
  const { id, name, avatar } = personOf(userId)!
  return { id, name, avatar }
}

/** Who said the sentence that a thread of remarks is about. */
function speakerAt({ userId, transcriptList }: Recording, time: number): Writer {
  const role = transcriptList.find(({ beginTime }) => beginTime === time)?.role ?? -1
  return role === -1 ? writer(userId) : { id: '', name: `客户${role}` }
}

answer(commentaryTextList, ({ audioId }, me) => {
  const recording = recordingFor(me, audioId)
  const threads = threadsOf(audioId)
  return {
    commentaryList: threads.map(({ audioId, remarks, ...thread }) => ({ ...thread, userInfo: speakerAt(recording, thread.startTime) })),
    commentaryNum: threads.reduce((sum, { remarks }) => sum + remarks.length, 0),
  }
})

answer(commentaryDetailInfo, ({ commentaryId }, me) => {
  const { audioId, remarks } = threads.find(thread => thread.commentaryId === commentaryId) ?? refuse('该评论不存在')
  recordingFor(me, audioId)
  return remarks.map(({ userId, createTime, toUserIds, text }) => ({
    userInfo: writer(userId),
    createTime: fromDate(createTime, 'yyyy-MM-dd hh:mm'),
    toUserInfoList: toUserIds.map(writer),
    text,
  }))
})

function mentionableStaff(me: Me, audioId: string, userName = '') {
  return staffIn(recordingFor(me, audioId).estateId)
    .filter(({ name }) => name.includes(userName.trim()))
    .map(({ id, name, avatar }) => ({ userId: id, userName: name, avatarFileId: avatar }))
}
answer(commentaryUserAuthList, ({ audioId, userName }, me) => mentionableStaff(me, audioId, userName))
answer(commentaryUserAuth, ({ audioId }, me) => mentionableStaff(me, audioId))

answer(commentarySave, ({ commentaryText: { commentaryId, audioId, ...sentence }, commentaryInfo: { toUserId, text } }, me) => {
  const { estateId, audioName } = recordingFor(me, audioId)
  const toUserIds = staffIn(estateId).map(({ id }) => id).filter(id => toUserId.split(',').includes(id))
  let thread = threadsOf(audioId).find(thread => thread.commentaryId === commentaryId)
  if (!thread) {
    thread = { ...sentence, commentaryId: newId(), audioId, remarks: [] }
    threads.push(thread)
  }
  thread.remarks.push({ userId: me.userId, createTime: Date.now(), toUserIds, text })
  const button = openButton('查看评论', '/plapp-aicard/resouce/detail', { id: audioId, beginTime: thread.text ? thread.startTime : undefined })
  notify(toUserIds.map(id => ({ id })), card(2, `${me.person.name}在评论中@了您`, rows({ 录音: audioName, 评论: text.slice(0, 100) }), [button], estateId))
  return null
})
