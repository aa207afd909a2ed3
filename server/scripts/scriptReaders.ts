import type { Me } from '../account/sessions'
import { DAY } from '@/utils/date'
import { findAssignment, people, rightsOf } from '../account/people'
import { createRandom } from '../core/random'
import { scriptsOf, sentencesOf } from './scriptCentre'

const RIGHT = '@app:av:op:rhetoric'

/** The scripts of the project. Empty if the user may not study them. */
export function scriptsFor({ post, estateId }: Me) {
  return rightsOf([post?.tenantRole, findAssignment(post, estateId)?.role]).includes(RIGHT) ? scriptsOf(estateId) : []
}
export const mayRead = (me: Me, scriptId: string) => scriptsFor(me).some(({ id }) => id === scriptId)

/** How a user has studied a script. */
interface Reader {
  scriptId: string
  /** Empty for readers without a login, who all share one entry. */
  userId: string
  views: number
  /** The most that was read, in percent. */
  rate: number
  /** The line reached last. */
  lineId?: string
  ms: number
  seenAt: number
}

export const readers: Reader[] = []

export function readerOf(scriptId: string, userId: string): Reader {
  let reader = readers.find(reader => reader.scriptId === scriptId && reader.userId === userId)
  if (!reader)
    readers.push(reader = { scriptId, userId, views: 0, rate: 0, ms: 0, seenAt: 0 })
  return reader
}

/** A longer pause doesn't count as reading: the user has probably put the phone away. */
const AWAY_MS = 60000

export function addView(reader: Reader): void {
  reader.views++
  reader.seenAt = Date.now()
}

export function updateProgress(reader: Reader, reached: Partial<Pick<Reader, 'rate' | 'lineId'>>): void {
  const pause = Date.now() - reader.seenAt
  reader.ms += pause < AWAY_MS ? pause : 0
  Object.assign(reader, reached, { seenAt: Date.now(), rate: Math.max(reader.rate, reached.rate ?? 0) })
}

/** The users who have opened a script of the project. The one who has read the longest comes first. */
export function learnersOf(estateId: string) {
  const projectScripts = scriptsOf(estateId)
  const seen = readers.filter(({ scriptId, views }) => views && projectScripts.some(({ id }) => id === scriptId))
  const learners = people.filter(({ id }) => seen.some(({ userId }) => userId === id)).map(({ id, name, avatar }) => {
    const read = seen.filter(({ userId }) => userId === id)
    const sum = (field: 'ms' | 'views' | 'rate') => read.reduce((total, reader) => total + reader[field], 0)
    return {
      id,
      name,
      avatar,
      minutes: Math.floor(sum('ms') / 60000),
      views: sum('views'),
      rate: Math.round(sum('rate') / projectScripts.length * 10) / 10,
    }
  })
  return learners.sort((a, b) => b.minutes - a.minutes)
}

// ── What has been written and read so far ───────────────────────────────────

const { randomInt, randomBool, randomItem } = createRandom(20260520)

for (const { id: scriptId, createTime } of scriptsOf('501')) {
  for (const userId of ['102', '103', '105', '106', '107', '108']) {
    if (randomBool(0.75))
      readers.push({ scriptId, userId, views: randomInt(1, 9), rate: randomInt(12, 100), ms: randomInt(3, 48) * 60000, seenAt: createTime })
  }
}

export interface ScriptRemark { id: string, sentenceId: string, userId: string, text: string, isAnonymous: boolean, createTime: number }

/** The oldest first. */
export const scriptRemarks: ScriptRemark[] = []
/** Whether a user finds a sentence good (1) or bad (-1), by the sentence's id and the user's. */
export const marks = new Map<string, Map<string, 1 | -1>>()

const opinions = ['这一段客户听得最认真', '加上划片文件的照片会更有说服力', '昨天照着讲，客户当场问了学位', '语速放慢一点效果更好', '和竞品对比时也能用', '新人可以先背这一句']

for (const sentence of scriptsOf('501').flatMap(script => sentencesOf(script).slice(0, 12))) {
  const sentenceMarks = new Map<string, 1 | -1>()
  for (const userId of ['102', '103', '105', '106', '108']) {
    if (randomBool(0.4))
      sentenceMarks.set(userId, randomBool(0.85) ? 1 : -1)
    if (randomBool(0.15)) {
      scriptRemarks.push({
        id: String(64001 + scriptRemarks.length),
        sentenceId: sentence.id,
        userId,
        text: randomItem(opinions),
        isAnonymous: randomBool(0.4),
        createTime: sentence.createTime + randomInt(1, 4) * DAY - randomInt(0, 540) * 60000,
      })
    }
  }
  marks.set(sentence.id, sentenceMarks)
}
scriptRemarks.sort((a, b) => a.createTime - b.createTime)
