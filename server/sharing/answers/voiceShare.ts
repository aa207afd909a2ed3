import type { Me } from '../../account/sessions'
import type { Recording } from '../../recordings/recordings'
import type { SharedStretch } from '../shares'
import type { AudioMeta, Clip, ShareCase, Viewer } from '@/api/voiceShare'
import {
  appShareCaseAudioMeta,
  appShareCaseCut,
  appShareCasePage,
  appShareCaseRead,
  appShareCaseStatisticNum,
  appShareCaseStatistics,
  audioRecord,
  createSortLinkApi,
  openApiPageAudioInfo,
  organizationUserInfoList,
  outShareAudioMeta,
  outShareCaseCut,
  outShareCaseFindToken,
  outShareCaseInfo,
  outShareCaseRecord,
  outShareCaseToken,
  shareCaseInfo,
  shareCaseRecord,
  shareCaseSave,
  shareCaseUser,
  wechatSign,
} from '@/api/voiceShare'
import { projectOf } from '../../account/organization'
import { personOf } from '../../account/people'
import { colleagueOf, staffOfTenant } from '../../account/staff'
import { card, openButton, rows } from '../../chat/cards'
import { notify } from '../../chat/notify'
import { answer, answerAnyone, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { formatTimestamp } from '../../core/texts'
import { recordingFor } from '../../recordings/answers/audio'
import { cutText, recordings } from '../../recordings/recordings'
import { addReadToken } from '../../scripts/scriptLinks'
import { mayRead } from '../../scripts/scriptReaders'
import { accessEvents, addAccessEvent, clipOf, countAccessEvents, grantOf, share, shares, tokenFor } from '../shares'
import { shorten } from '../shortLinks'

const recordingOf = (id: string) => recordings.find(recording => recording.id === id)!
const tenantOf = ({ estateId }: Recording) => projectOf(estateId)!.tenantId

/** Everybody in the company who knows the share's id, from a list or a poster, may open the share. */
function shareFor({ tenantId }: Me, id: string): SharedStretch {
  const stretch = shares.find(stretch => stretch.id === id)
  return stretch && tenantOf(recordingOf(stretch.audioId)) === tenantId ? stretch : refuse('没有查看该分享的权限')
}

function toShareInfo({ id, audioId, beginTime, endTime, remark, createTime, userId }: SharedStretch) {
  const recording = recordingOf(audioId)
  return {
    caseShareRecordId: id,
    userName: personOf(recording.userId)!.name,
    startTime: formatTimestamp(recording.startTime),
    shareCaseTime: endTime - beginTime,
    remark,
    createTime: formatTimestamp(createTime),
    browseNum: countAccessEvents(1, { shareId: id }),
    receiveNum: countAccessEvents(2, { shareId: id }),
    shareUserName: personOf(userId)!.name,
  }
}

function caseOf(stretch: SharedStretch, { userId }: Me): ShareCase {
  const { audioId, receivers } = stretch
  const { audioName, userId: recordedBy } = recordingOf(audioId)
  return { ...toShareInfo(stretch), audioId, audioName, userHeadUrl: personOf(recordedBy)!.avatar, hasRead: receivers.get(userId) }
}

const textOf = ({ audioId, beginTime, endTime }: SharedStretch) => cutText(recordingOf(audioId).transcriptList, beginTime, endTime)

function cutOf(stretch: SharedStretch): Clip {
  const url = clipOf(stretch)
  return url ? { status: 2, fileId: { url } } : { status: 1 }
}

function metaOf({ audioId, beginTime, endTime }: SharedStretch): AudioMeta {
  return { name: recordingOf(audioId).audioName, duration: endTime - beginTime, type: 'audio/mpeg' }
}

// ── Sharing ─────────────────────────────────────────────────────────────────

answer(shareCaseSave, ({ audioId, remark, beginTime, endTime }, me) => {
  const recording = recordingFor(me, audioId)
  const [from, to] = [Math.max(0, Number(beginTime)), Math.min(Number(endTime), recording.duration)]
  return from < to ? share(recording, [from, to], me.userId, remark).id : refuse('请选择录音片段')
})

answer(shareCaseUser, ({ caseShareRecordId, toUserIds }, me) => {
  const { receivers, userId, audioId, remark } = shareFor(me, caseShareRecordId)
  const staff = staffOfTenant(me.tenantId)
  if (!toUserIds.every(id => staff.includes(id)))
    refuse('只能分享给同事')
  const others = toUserIds.filter(id => id !== userId && !receivers.has(id))
  // Users who open a share from a poster add themselves to the receivers.
  others.forEach(id => receivers.set(id, id === me.userId))
  const { audioName, estateId } = recordingOf(audioId)
  const button = openButton('去收听', '/plapp-aicard/voiceShareList/details', { type: 2, caseShareRecordId })
  const facts = rows({ 录音: audioName, ...remark && { 分享理由: remark.slice(0, 100) } })
  notify(others.filter(id => id !== me.userId).map(id => ({ id })), card(2, `${me.person.name}给您分享了录音`, facts, [button], estateId))
  return null
})

function colleagues({ tenantId, userId }: Me, searched = '') {
  return staffOfTenant(tenantId).flatMap((id) => {
    const { name, avatar } = colleagueOf(id)!
    return id !== userId && name.includes(searched.trim()) ? [{ userId: id, userName: name, avatarFileId: avatar }] : []
  })
}
answer(organizationUserInfoList, ({ userName }, me) => colleagues(me, userName))

// ── Shared with colleagues ──────────────────────────────────────────────────

const MINE = 1
const inTenant = (me: Me) => shares.filter(({ audioId }) => tenantOf(recordingOf(audioId)) === me.tenantId)
const sharedBy = (me: Me) => inTenant(me).filter(({ userId }) => userId === me.userId)
const sharedWith = (me: Me) => inTenant(me).filter(({ receivers }) => receivers.has(me.userId))

answer(appShareCaseStatistics, (_, me) => ({ myShareNum: sharedBy(me).length, shareMyNum: sharedWith(me).length }))
answer(appShareCasePage, ({ type, ...paging }, me) => {
  const stretches = Number(type) === MINE ? sharedBy(me) : sharedWith(me)
  return pageOf(stretches, paging, stretch => caseOf(stretch, me))
})
answer(shareCaseInfo, ({ caseShareRecordId }, me) => {
  const stretch = shareFor(me, caseShareRecordId)
  return { shareInfo: caseOf(stretch, me), transcriptList: textOf(stretch) }
})
answer(appShareCaseCut, ({ caseShareRecordId }, me) => cutOf(shareFor(me, caseShareRecordId)))
answer(appShareCaseAudioMeta, ({ caseShareRecordId }, me) => metaOf(shareFor(me, caseShareRecordId)))
answer(appShareCaseRead, ({ caseShareRecordId }, me) => {
  const { receivers } = shareFor(me, caseShareRecordId)
  if (receivers.has(me.userId))
    receivers.set(me.userId, true)
  return null
})
answer(shareCaseRecord, ({ caseShareRecordId, type }, me) => {
  const { id, audioId } = shareFor(me, caseShareRecordId)
  addAccessEvent({ type: Number(type), audioId, shareId: id, viewer: me.userId, isOutside: false })
  return null
})
answer(audioRecord, ({ audioId, type }, me) => {
  const { id } = recordingFor(me, audioId)
  addAccessEvent({ type: Number(type), audioId: id, viewer: me.userId, isOutside: false })
  return null
})

answer(appShareCaseStatisticNum, ({ caseShareRecordId, type, hasStaff }, me) => {
  const { id, receivers } = shareFor(me, caseShareRecordId)
  const events = accessEvents.filter(({ shareId, isOutside }) => shareId === id && !(hasStaff && isOutside))
  const outsiders = [...new Set(events.filter(({ isOutside }) => isOutside).map(({ viewer }) => viewer))]
  const viewers = [...new Set([...events.map(({ viewer }) => viewer), ...receivers.keys()])].map((viewer): Viewer => {
    const { name, avatar } = colleagueOf(viewer) ?? { name: `访客${outsiders.indexOf(viewer) + 1}` }
    return { id: viewer, name, avatar, num: countAccessEvents(Number(type), { shareId: id, viewer }) }
  })
  return { shareCaseInfoList: viewers.filter(({ num }) => num), saleUserList: viewers.filter(({ num }) => !num) }
})

// ── Shared with outsiders, who need a token ──────────────────────────────────

answer(outShareCaseToken, ({ caseShareRecordId }, me) => tokenFor(shareFor(me, caseShareRecordId)))

const EXPIRED = '链接已失效'

function shareForToken(token: string, id?: string): SharedStretch {
  const grant = grantOf(token)
  const stretch = grant && shares.find(({ id }) => id === grant.shareId)
  return stretch && (id ?? stretch.id) === stretch.id ? stretch : refuse(EXPIRED)
}

answerAnyone(outShareCaseFindToken, ({ token }) => {
  const { id, audioId } = shareForToken(token)
  const { estateId } = recordingOf(audioId)
  return { id, audioId, estateId, tenantId: projectOf(estateId)!.tenantId }
})
answerAnyone(outShareCaseInfo, ({ token, caseShareRecordId }) => {
  const stretch = shareForToken(token, caseShareRecordId)
  const { userId } = recordingOf(stretch.audioId)
  return { shareInfo: toShareInfo(stretch), userHeadUrl: personOf(userId)!.avatar, transcriptList: textOf(stretch) }
})
answerAnyone(outShareCaseCut, ({ token, caseShareRecordId }) => cutOf(shareForToken(token, caseShareRecordId)))
answerAnyone(outShareAudioMeta, ({ token, caseShareRecordId }) => metaOf(shareForToken(token, caseShareRecordId)))
answerAnyone(outShareCaseRecord, ({ token, caseShareRecordId, type, macId }) => {
  const { shareId, audioId } = grantOf(token) ?? refuse(EXPIRED)
  if (caseShareRecordId !== (shareId ?? audioId))
    refuse(EXPIRED)
  addAccessEvent({ type: Number(type), audioId, shareId, viewer: `out-${macId}`, isOutside: true })
  return null
})
answerAnyone(openApiPageAudioInfo, ({ token, audioId }) => {
  const grant = grantOf(token)
  if (!grant || grant.shareId || grant.audioId !== audioId)
    refuse('链接已失效，请到系统中查看')
  const { userId, url, duration, transcriptList } = recordingOf(audioId)
  const { name, avatar } = personOf(userId)!
  return { shareInfo: { userName: name, shareCaseTime: duration }, userHeadUrl: avatar, fileUrl: { url }, transcriptList }
})

/** WeChat gives no signature for a local address. */
answerAnyone(wechatSign, () => refuse('本地环境没有微信签名'))

answer(createSortLinkApi, ({ url }, me) => ({ shortUrl: shorten(addReadToken(url, id => mayRead(me, id))) ?? refuse('链接格式不正确') }))
