import type { Recording } from '../recordings/recordings'
import { randomBytes } from 'node:crypto'
import { DAY, HOUR } from '@/utils/date'
import { newId } from '../core/http'
import { createRandom } from '../core/random'
import { recordings } from '../recordings/recordings'
import { cutSound } from '../recordings/sound'
import '../visits/visits'

export interface SharedStretch {
  /** Colleagues who know the id, for example from a poster's QR code, may open the share. So it can't be guessed. */
  id: string
  audioId: string
  beginTime: number
  endTime: number
  userId: string
  remark: string
  createTime: number
  /** Whom it was shared with, and whether they have opened it. */
  receivers: Map<string, boolean>
  /** Empty until the stretch has been cut out. */
  clip: string
}

/** `viewer` has opened (`type` 1) or heard (2) a recording, or a shared part of it. Viewers without a login are identified by their device. */
export interface AccessEvent { type: number, audioId: string, shareId?: string, viewer: string, isOutside: boolean }

export const shares: SharedStretch[] = []
export const accessEvents: AccessEvent[] = []

function findAccessEvents(filter: Partial<AccessEvent>): AccessEvent[] {
  const facts = Object.entries(filter)
  return accessEvents.filter(event => facts.every(([name, value]) => event[name as keyof AccessEvent] === value))
}
export const countAccessEvents = (type: number, wanted: Partial<AccessEvent>) => findAccessEvents({ ...wanted, type }).length

/** People can open a link again and again, so the number of events is limited. */
const MAX_ACCESS_EVENTS = 1000
export function addAccessEvent(event: AccessEvent): void {
  const { audioId, shareId, isOutside } = event
  if (findAccessEvents({ audioId, shareId, isOutside }).length < MAX_ACCESS_EVENTS)
    accessEvents.push(event)
}

const CUTTING_MS = 800

export function share(
  { id: audioId }: Recording,
  [beginTime, endTime]: [number, number],
  userId: string,
  remark: string,
  createTime = Date.now(),
): SharedStretch {
  const stretch = { id: newId(), audioId, beginTime, endTime, userId, remark, createTime, receivers: new Map(), clip: '' }
  shares.unshift(stretch)
  return stretch
}

/** The sound of a shared stretch. In the first moment after sharing it is empty, as if it were still being cut. */
export function clipOf(stretch: SharedStretch): string {
  if (!stretch.clip && Date.now() > stretch.createTime + CUTTING_MS)
    stretch.clip = cutSound(stretch.beginTime, stretch.endTime)
  return stretch.clip
}

// ── Tokens for viewers without a login ──────────────────────────────────────

interface Grant { token: string, audioId: string, shareId?: string, expires: number }

const TOKEN_VALID_MS = 7 * DAY

/** A partner's system builds links to one whole recording with this token. */
export const partnerLink = { id: '2003', token: 'b1f6c0d29a5e4e0c8d37' }

const grants: Grant[] = [{ token: partnerLink.token, audioId: partnerLink.id, expires: Date.now() + TOKEN_VALID_MS }]
const isValid = ({ expires }: Grant) => expires > Date.now()

/** The token for a shared stretch. In the first half of its lifetime it is used again; after that, a new token is created. */
export function tokenFor({ id: shareId, audioId }: SharedStretch): string {
  const current = grants.find(grant => grant.shareId === shareId && grant.expires > Date.now() + TOKEN_VALID_MS / 2)
  if (current)
    return current.token
  const token = randomBytes(16).toString('hex')
  grants.push({ token, audioId, shareId, expires: Date.now() + TOKEN_VALID_MS })
  return token
}

/** Only other systems create links to whole recordings. */
export const hasPartnerLink = (id: string) => grants.some(grant => grant.audioId === id && !grant.shareId && isValid(grant))
export const grantOf = (token: string) => grants.find(grant => grant.token === token && isValid(grant))

// ── What colleagues have shared so far ──────────────────────────────────────

const { randomInt, randomBool, randomItem, randomItems } = createRandom(20260519)
/** The number of sentences in a recording that holds the demo speech exactly once. Only such recordings have demo shares. */
const DEMO_SENTENCE_COUNT = 33

/** The parts of the demo speech that colleagues share: the first and the last sentence, and the colleague's remark. */
const passages: [first: number, last: number, remark: string][] = [
  [2, 6, '学区这段讲得很清楚，大家可以参考'],
  [9, 13, ''],
  [15, 18, '交通和车位放在一起说，节奏不错'],
  [19, 22, '客户问首付的时候，注意这里的回答'],
  [23, 25, '竞品对比的讲法，晨会一起听'],
  [26, 28, '涨价不能承诺，这里后来圆回来了，大家注意'],
]
const team = ['101', '102', '103', '104', '105', '106']

function createDemoShare(recording: Recording): void {
  const [first, last, remark] = randomItem(passages)
  const createTime = recording.startTime + Math.min(Date.now() - recording.startTime, 5 * HOUR) * randomInt(20, 90) / 100
  const { transcriptList } = recording
  const passage: [number, number] = [transcriptList[first]!.beginTime, transcriptList[last]!.endTime]
  const stretch = share(recording, passage, randomItem([recording.userId, '104', '101']), remark, createTime)
  for (const viewer of randomItems(team.filter(id => id !== stretch.userId), randomInt(1, 4))) {
    const times = randomBool(0.6) ? randomInt(1, 3) : 0
    stretch.receivers.set(viewer, times > 0)
    const kinds = [...Array.from({ length: times }, () => 1), ...times && randomBool(0.6) ? [2] : []]
    accessEvents.push(...kinds.map(type => ({ type, audioId: recording.id, shareId: stretch.id, viewer, isOutside: false })))
  }
}

recordings
  .filter(({ estateId, transcriptList }) => estateId === '501' && transcriptList.length === DEMO_SENTENCE_COUNT)
  .slice(0, 60)
  .filter(() => randomBool(0.4))
  .forEach(createDemoShare)
shares.sort((a, b) => b.createTime - a.createTime)
