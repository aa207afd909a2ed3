import type { HitFact } from '../models/models'
import type { Recording } from '../recordings/recordings'
import type { Visit } from './visits'
import { hitsOf, modelOf, NEEDS, pointsOf, RISKS, SALES } from '../models/models'
import { recordingOf } from '../recordings/recordings'
import { isRecorded } from './visits'

/** What is measured in one visit. The figures of several visits are calculated from these values. */

export const wholePercent = (part: number, whole: number) => whole ? Math.round(100 * part / whole) : 0

export const recordingsOf = ({ recordingIds }: Visit): Recording[] => recordingIds.map(id => recordingOf(id)!)

/** Without a transcript, only the duration can be measured. */
export const hasTranscript = (visit: Visit) => recordingsOf(visit).some(({ transcriptList }) => transcriptList.length)

/** How far the analysis has come: 0 not begun, 1 under way, 2 done, -1 failed. 11: the transcript is under way, -11: it has failed. */
export function analysisState(visit: Visit): number {
  if (!isRecorded(visit))
    return 0
  if ((visit.analysisEndsAt ?? 0) > Date.now())
    return 1
  const states = recordingsOf(visit).map(({ status }) => status)
  if (states.some(status => status < 2))
    return 11
  if (states.every(status => status > 4))
    return states.includes(6) ? -1 : -11
  return visit.modelIds.length ? 2 : 0
}

// ── What the models found ───────────────────────────────────────────────────

/** What the visit's models have found in its recordings. */
export function hitsOfVisit({ recordingIds, modelIds }: Visit): HitFact[] {
  return recordingIds.flatMap(hitsOf).filter(({ modelId }) => modelIds.includes(modelId))
}
export function hitsIn(visit: Visit, category: number): HitFact[] {
  return hitsOfVisit(visit).filter(({ modelId }) => modelOf(modelId)!.modelCategory === category)
}

/** A visit is measured by the first model of each kind. */
export const firstModel = ({ modelIds }: Visit, category: number) => modelIds.find(id => modelOf(id)?.modelCategory === category)

/** The share of these talk points that came up, from 0 to 1. */
export function mentionedShare(hits: HitFact[], speechIds: string[]): number {
  const ids = new Set(hits.map(({ speechId }) => speechId))
  return speechIds.length ? speechIds.filter(id => ids.has(id)).length / speechIds.length : 0
}

export function mentionRate(visit: Visit, modelId = ''): number {
  const speechIds = pointsOf(modelId).map(({ id }) => id)
  return Math.round(100 * mentionedShare(hitsOfVisit(visit), speechIds))
}
export const executionRate = (visit: Visit) => mentionRate(visit, firstModel(visit, SALES))
export const demandRate = (visit: Visit) => mentionRate(visit, firstModel(visit, NEEDS))

/** Hits that were judged invalid don't count. */
export const isValidHit = ({ checkStatus }: HitFact) => checkStatus !== 0
export const warnCount = (visit: Visit) => hitsIn(visit, RISKS).filter(isValidHit).length

/** The customers' share of the talking time, in percent. */
export function interactionRate(visit: Visit): number {
  const spoken = recordingsOf(visit).flatMap(({ transcriptList }) => transcriptList)
  const length = (sentences: typeof spoken) => sentences.reduce((sum, { beginTime, endTime }) => sum + endTime - beginTime, 0)
  return wholePercent(length(spoken.filter(({ role }) => role !== -1)), length(spoken))
}

const hasAssistantRecording = (visit: Visit) => recordingsOf(visit).some(({ userId }) => visit.assistantIds.includes(userId))

/** Which visits a figure of the dashboards counts, by the figure's type. Other types count all visits. */
const figures: Record<string, (visit: Visit) => boolean> = {
  2: ({ order, special }) => !special && order === 1,
  3: ({ order, special }) => !special && order === 2,
  4: ({ order, special }) => !special && order > 2,
  5: ({ special }) => Boolean(special),
  8: visit => isRecorded(visit) && !hasAssistantRecording(visit),
  11: hasAssistantRecording,
}
export const isCounted = (visit: Visit, type: unknown) => figures[String(type)]?.(visit) ?? true
