import type { Me } from '../../account/sessions'
import type { Line, Script, ScriptSentence } from '../scriptCentre'
import type { Writer } from '@/api/recording'
import type { ScriptLine } from '@/api/rhetoric'
import {
  addComment,
  audioPlay,
  deleteComment,
  feedbackBad,
  feedbackGood,
  feedbackInfo,
  getComments,
  outStandardRhetoricContext,
  rhetoricRead,
  rhetoricReadPosition,
  standardRhetoricAddContext,
  standardRhetoricContextTitle,
  standardRhetoricInfo,
  standardRhetoricRankList,
  standardRhetoricRhetoricPageInfo,
  upReadRate,
} from '@/api/rhetoric'
import { projectOf } from '../../account/organization'
import { personOf } from '../../account/people'
import { answer, answerAnyone, newId, refuse } from '../../core/http'
import { pageOf, parsePaging } from '../../core/paging'
import { formatTimestamp } from '../../core/texts'
import { recordingFor } from '../../recordings/answers/audio'
import { recordings } from '../../recordings/recordings'
import { cutSound } from '../../recordings/sound'
import { linesOf, scripts, scriptSentences, sentencesOf } from '../scriptCentre'
import { grantOf } from '../scriptLinks'
import { addView, learnersOf, marks, readerOf, readers, scriptRemarks, scriptsFor, updateProgress } from '../scriptReaders'

const NO_SCRIPT = '没有查看该说辞的权限'
const scriptFor = (me: Me, id: string) => scriptsFor(me).find(script => script.id === id) ?? refuse(NO_SCRIPT)

function sentenceFor(me: Me, id: string): ScriptSentence {
  return scriptsFor(me).flatMap(sentencesOf).find(sentence => sentence.id === id) ?? refuse('该段落不存在')
}

const requireLogin = (me: Me | undefined) => me ?? refuse('链接已失效，请到系统中查看')

/** What the reader may see of a script: as a signed-in user, or with the token of a shared link. */
function readableScript(me: Me | undefined, id: string, tags: number[], token?: string): { script: Script, lines: Line[] } {
  const grant = grantOf(token)
  const script = grant?.scriptId === id ? scripts.find(script => script.id === id)! : scriptFor(requireLogin(me), id)
  return { script, lines: linesOf(script, grant?.tags ?? tags) }
}

function writer(userId: string): Writer {
  const { id, name, avatar } = personOf(userId)!
  return { id, name, avatar }
}

const updatedAt = (script: Script) => Math.max(script.createTime, ...sentencesOf(script).map(({ createTime }) => createTime))
const viewCountOf = ({ id }: Script) => readers.reduce((sum, { scriptId, views }) => scriptId === id ? sum + views : sum, 0)

// ── Lists ───────────────────────────────────────────────────────────────────

answer(standardRhetoricRhetoricPageInfo, (query, me) => {
  const newestFirst = scriptsFor(me).toSorted((a, b) => updatedAt(b) - updatedAt(a))
  return pageOf(newestFirst, parsePaging(query), script => ({
    id: script.id,
    rhetoricInfoName: script.name,
    readRate: readers.find(({ scriptId, userId }) => scriptId === script.id && userId === me.userId)?.rate ?? 0,
    lastUpdateTime: formatTimestamp(updatedAt(script)),
    rhetoricInfoLookCount: viewCountOf(script),
  }))
})

answer(standardRhetoricRankList, (_, me) => {
  const learners = scriptsFor(me).length ? learnersOf(me.estateId) : []
  return learners.map(({ id, name, avatar, minutes, views, rate }) => ({
    id,
    saleName: name,
    saleAvatar: avatar,
    learnMinute: minutes,
    lookCount: views,
    readRate: rate,
  }))
})

// ── Reading ─────────────────────────────────────────────────────────────────

const sounds = new Map<string, string>()

/** Sentences from the same part of a recording share one sound file. */
function soundOf({ audioId, beginTime, endTime }: ScriptSentence): string {
  if (!audioId || !(beginTime! < endTime!))
    return ''
  const stretch = `${beginTime}-${endTime}`
  if (!sounds.has(stretch))
    sounds.set(stretch, cutSound(beginTime!, endTime!))
  return sounds.get(stretch)!
}

function showLine(line: Line, rhetoricRank: number, isInside: boolean): ScriptLine {
  const common = { id: line.id, rhetoricParentId: line.parentId, rhetoricLevel: line.level, rhetoricContext: line.text, rhetoricRank }
  if (line.level !== 0)
    return common
  const { id, userId, createTime, isKey, tags, audioId } = line.sentence
  const { name } = personOf(userId)!
  return {
    ...common,
    focal: Number(isKey ?? false),
    commentCount: scriptRemarks.filter(({ sentenceId }) => sentenceId === id).length,
    contextMp3File: isInside ? soundOf(line.sentence) : undefined,
    rhetoricContextTags: tags,
    userAvatar: { name },
    createTime: formatTimestamp(createTime),
    lastUpdateTime: formatTimestamp(createTime),
    rhetoricAudioId: audioId ?? '0',
    rhetoricAudioFromName: audioId && personOf(recordings.find(({ id }) => id === audioId)!.userId)!.name,
  }
}

answerAnyone(outStandardRhetoricContext, ({ id, tags, userId, token }, me) => {
  const { script, lines } = readableScript(me, id, tags.map(Number), token)
  // Printing doesn't count as reading: the app then sends no `userId`.
  if (userId)
    addView(readerOf(id, me?.userId ?? ''))
  const editors = new Set(sentencesOf(script).map(({ userId }) => userId))
  editors.delete(script.userId)
  return {
    rhetoricInfoName: script.name,
    createTime: formatTimestamp(script.createTime),
    lastUpdateTime: formatTimestamp(updatedAt(script)),
    rhetoricInfoLookCount: viewCountOf(script),
    tenantId: projectOf(script.estateId)!.tenantId,
    estateId: script.estateId,
    rhetoricInfoCreateByUser: writer(script.userId),
    rhetoricInfoUpdateByUser: [...editors].map(writer),
    contexts: lines.map((line, at) => showLine(line, at, Boolean(me))),
  }
})

answer(upReadRate, ({ infoId, rate }, me) => {
  updateProgress(readerOf(scriptFor(me, infoId).id, me.userId), { rate: Math.min(100, Number(rate)) })
  return null
})
answer(rhetoricRead, ({ rhetoricInfoId, rhetoricContextId }, me) => {
  updateProgress(readerOf(scriptFor(me, rhetoricInfoId).id, me.userId), { lineId: rhetoricContextId })
  return null
})
answer(rhetoricReadPosition, ({ rhetoricInfoId }, me) => {
  const { lineId } = readerOf(scriptFor(me, rhetoricInfoId).id, me.userId)
  return { rhetoricContextId: lineId }
})
answer(audioPlay, ({ id }, me) => sentencesOf(scriptFor(me, id)).some(({ audioId }) => audioId))

// ── Comments and marks ──────────────────────────────────────────────────────

answerAnyone(getComments, ({ contextId, token }, me) => {
  const grant = grantOf(token)
  const isShared = grant && linesOf(scripts.find(({ id }) => id === grant.scriptId)!, grant.tags).some(({ id }) => id === contextId)
  if (!isShared)
    sentenceFor(requireLogin(me), contextId)
  return scriptRemarks.filter(({ sentenceId }) => sentenceId === contextId).map(({ id, userId, text, isAnonymous, createTime }) => {
    const { name, avatar } = personOf(userId)!
    return {
      id,
      comment: text,
      createTime: formatTimestamp(createTime),
      ifOwner: userId === me?.userId,
      ifAnon: isAnonymous,
      ...!isAnonymous && { userName: name, userAvatar: avatar },
    }
  })
})

answer(addComment, ({ contextId, comment, ifAnon }, me) => {
  const text = comment.trim() || refuse('评论内容不能为空')
  scriptRemarks.push({
    id: newId(),
    sentenceId: sentenceFor(me, contextId).id,
    userId: me.userId,
    text: text.slice(0, 500),
    isAnonymous: ifAnon === 1,
    createTime: Date.now(),
  })
  return null
})
answer(deleteComment, ({ id }, { userId }) => {
  const at = scriptRemarks.findIndex(remark => remark.id === id && remark.userId === userId)
  scriptRemarks.splice(at < 0 ? refuse('只能删除自己的评论') : at, 1)
  return null
})

const marksOf = (me: Me, id: string) => marks.get(sentenceFor(me, id).id) ?? new Map<string, 1 | -1>()

answer(feedbackInfo, ({ rhetoricContextId }, me) => {
  const marks = marksOf(me, rhetoricContextId)
  const count = (mark: 1 | -1) => [...marks.values()].filter(value => value === mark).length
  return { click: marks.get(me.userId) ?? 0, good: count(1), bad: count(-1) }
})
for (const [endpoint, mark] of [[feedbackGood, 1], [feedbackBad, -1]] as const) {
  answer(endpoint, ({ rhetoricContextId }, me) => {
    marks.set(rhetoricContextId, marksOf(me, rhetoricContextId).set(me.userId, mark))
    return null
  })
}

// ── Adding a passage of a recording ─────────────────────────────────────────

answer(standardRhetoricInfo, (_, me) => scriptsFor(me).map(({ id, name }) => ({ id, rhetoricInfoName: name })))
answer(standardRhetoricContextTitle, ({ id }, me) => scriptFor(me, id).titles)

/** The part of a recording from which a passage is taken. Refuses recordings that the user may not play. */
function sourceOf(me: Me, { audioId, beginTime, endTime }: Pick<ScriptSentence, 'audioId' | 'beginTime' | 'endTime'>) {
  if (!audioId)
    return {}
  const { duration } = recordingFor(me, audioId)
  return { audioId, beginTime: Math.max(0, Number(beginTime)), endTime: Math.min(Number(endTime), duration) }
}

answer(standardRhetoricAddContext, ({ infoId, titleId, rhetoricContext, ...source }, me) => {
  const text = rhetoricContext.trim() || refuse('说辞内容不能为空')
  const { titles } = scriptFor(me, infoId)
  if (!titles.some(({ children = [] }) => children.some(({ id }) => id === titleId)))
    refuse('该标题不存在')
  scriptSentences.push({ id: newId(), titleId, userId: me.userId, text, createTime: Date.now(), ...sourceOf(me, source) })
  return null
})
