import type { Me } from '../account/sessions'
import type { Recording } from '../recordings/recordings'
import type { TalkPoint } from './modelOutline'
import type { Hit, Sentence } from '@/api/audio'
import type { Rule, RuleMap } from '@/api/model'
import { DAY } from '@/utils/date'
import { createRandom } from '../core/random'
import { recordings, textOf, withoutRepeats } from '../recordings/recordings'
import { visitOfRecording } from '../visits/visits'
import { LABELS, modelIdsIn, modelOf, NEEDS, pointsOf, RISKS, SALES } from './modelOutline'

export * from './modelOutline'

export interface HitFact extends Hit { audioId: string }

/** The words of the positive rules that a sentence contains. Empty if it meets a negative rule. */
function matchRules({ text }: Sentence, { positiveRuleMapList = [], negativeRuleMapList = [] }: RuleMap = {}): string[] {
  const said = ({ ruleValue }: Rule) => text.includes(ruleValue)
  return negativeRuleMapList.some(said) ? [] : positiveRuleMapList.filter(said).map(({ ruleValue }) => ruleValue)
}

/** The hit, if the sentence touches the talk point; otherwise an empty list. */
function hitsOfSentence(sentence: Sentence, { id: speechId, name: speechName, modelId, ruleMaps }: TalkPoint, audioId: string): HitFact[] {
  const matches = matchRules(sentence, ruleMaps[0])
  if (!matches.length)
    return []
  const { beginTime, endTime, text } = sentence
  return [{
    hitId: `${audioId}-${speechId}-${beginTime}`,
    audioId,
    speechId,
    speechName,
    modelId,
    beginTime,
    endTime,
    text,
    matches,
    feedback: 0,
    checkStatus: -1,
  }]
}

const FROM_VISITS = 20000
const MAX_ANALYSED_MS = 3600000
const { randomBool } = createRandom(20260518)

/**
 * The share of talk points that a recording may contain, because not all of them come up in each conversation.
 * The first demo recordings, with ids below `FROM_VISITS`, contain all.
 */
function shareOf(category: number, id: string): number {
  const thoroughness = (visitOfRecording(id)?.thoroughness ?? 80) / 100
  const shares: Record<number, number> = { [SALES]: thoroughness, [NEEDS]: thoroughness, [RISKS]: 0.4, [LABELS]: 0.65 }
  return Number(id) < FROM_VISITS ? 1 : shares[category]!
}

/** Finds the talk points in a recording. Label models analyse what the customers say, all others what the consultant says. Recordings of more than an hour are not analysed. */
function findHits({ id, duration, estateId, transcriptList }: Recording): HitFact[] {
  if (duration > MAX_ANALYSED_MS)
    return []
  const said = withoutRepeats(transcriptList)
  return modelIdsIn(estateId).flatMap((modelId) => {
    const { modelCategory } = modelOf(modelId)!
    const heard = said.filter(({ role }) => (role === -1) === (modelCategory !== LABELS))
    const share = shareOf(modelCategory, id)
    const mentionedPoints = pointsOf(modelId).filter(() => randomBool(share))
    return mentionedPoints.flatMap(point => heard.flatMap(sentence => hitsOfSentence(sentence, point, id)))
  })
}

export const hits: HitFact[] = []
const byRecording = new Map<string, HitFact[]>()

function analyseRecording(recording: Recording): void {
  const recordingHits = findHits(recording)
  byRecording.set(recording.id, recordingHits)
  hits.push(...recordingHits)
}
recordings.forEach(analyseRecording)

/** The hits in a recording, in the order of the models and their talk points. */
export const hitsOf = (recordingId: string) => byRecording.get(recordingId) ?? []

/** The users' feedback on hits, by the user's id and the hit's. */
export const hitFeedback = new Map<string, number>()
export function hitsFor({ userId }: Me, recordingId: string): HitFact[] {
  return hitsOf(recordingId).map(hit => ({ ...hit, feedback: hitFeedback.get(`${userId} ${hit.hitId}`) ?? 0 }))
}

/** What the label models found in a recording. */
export const labelHitsOf = (recordingId: string) => hitsOf(recordingId).filter(({ modelId }) => modelOf(modelId)?.modelCategory === LABELS)

/** Adds a recording that has just arrived, and analyses it at once. */
export function addRecording(recording: Recording): void {
  recordings.push(recording)
  analyseRecording(recording)
}

/** This back end can't transcribe speech: each recording gets the text of the demo speech. */
export function transcribe(recording: Recording): void {
  Object.assign(recording, { status: 2, transcriptList: textOf(0, Math.min(recording.duration, MAX_ANALYSED_MS)) })
  analyseRecording(recording)
}

// In the demo, managers have judged some of the risks that are older than three days.
const reviewed = new Set(recordings.filter(({ startTime }) => startTime < Date.now() - 3 * DAY).map(({ id }) => id))
const verdictRandom = createRandom(20260601)
for (const hit of hits.filter(({ modelId, audioId }) => modelOf(modelId)!.modelCategory === RISKS && reviewed.has(audioId)))
  hit.checkStatus = verdictRandom.randomItem([1, 0, -1, -1, -1])
