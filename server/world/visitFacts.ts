import type { Visit } from './visits'
import { hits, modelOf, talkPoints } from './models'
import { recordings } from './recordings'

const percent = (part: number, whole: number) => whole ? Math.round(part / whole * 100) : 0

const recordingsOf = ({ recordingIds }: Visit) => recordings.filter(({ id }) => recordingIds.includes(id))
const hitsOf = ({ recordingIds }: Visit, category: number) => hits.filter(({ audioId, modelId }) => recordingIds.includes(audioId) && modelOf(modelId)?.modelCategory === category)

/** How many of the words that tell the talk points of one kind of model were said, in percent. */
function touched(visit: Visit, category: number): number {
  const points = talkPoints.filter(({ modelId }) => modelOf(modelId)?.modelCategory === category)
  const words = points.flatMap(({ ruleMaps }) => ruleMaps[0]?.positiveRuleMapList ?? [])
  return percent(new Set(hitsOf(visit, category).flatMap(({ matches }) => matches)).size, words.length)
}

export const executionRate = (visit: Visit) => touched(visit, 1)
export const demandRate = (visit: Visit) => touched(visit, 2)
export const warnCount = (visit: Visit) => hitsOf(visit, 3).length

/** The customers' share of the sentences. */
export function interactionRate(visit: Visit): number {
  const sentences = recordingsOf(visit).flatMap(({ transcriptList }) => transcriptList)
  return percent(sentences.filter(({ role }) => role !== -1).length, sentences.length)
}
