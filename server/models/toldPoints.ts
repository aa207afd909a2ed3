import type { Visit } from '../visits/visits'
import type { Rating, ToldPoint, ToldStretch } from '@/api/assessmentMeeting'
import { tabOf } from '../customers/customerVisits'
import { recordingOf } from '../recordings/recordings'
import { regionAt } from '../visits/cameras'
import { hitsOfVisit } from '../visits/visitFacts'
import { dimensionsOf, modelOf, SALES, talkPointOf } from './models'

const sentencesOf = (audioId: string) => recordingOf(audioId)!.transcriptList

/** Where a part of the standard talk was told: each sentence once, in the order of the recording. */
function findPointHits(visit: Visit, speechIds: string[]) {
  const hits = hitsOfVisit(visit).filter(({ speechId }) => speechIds.includes(speechId))
  return [...new Map(hits.map(hit => [`${hit.audioId}-${hit.beginTime}`, hit])).values()].sort((a, b) => a.beginTime - b.beginTime)
}

const salesParts = ({ modelIds }: Visit) => dimensionsOf(modelIds.find(id => modelOf(id)?.modelCategory === SALES) ?? '')

/** The parts of the standard talk that a customer was told, each with the customer's reply. */
export function toldPointsOf(visit: Visit): ToldPoint[] {
  return salesParts(visit).flatMap(({ id, name, speechIds }) => {
    const pointHits = findPointHits(visit, speechIds)
    const [first] = pointHits
    const reply = first && sentencesOf(first.audioId).find(({ beginTime, role }) => role !== -1 && beginTime > first.beginTime)
    const points = speechIds.filter(speechId => hitsOfVisit(visit).some(hit => hit.speechId === speechId))
    return pointHits.length
      ? [{
          id,
          rhetoricContext: name,
          rhetoricComparisonProofTime: pointHits.reduce((sum, { beginTime, endTime }) => sum + endTime - beginTime, 0),
          children: points.map(id => ({ rhetoricContext: talkPointOf(id)!.name })),
          customerFeedBack: reply?.text,
          hasVideo: Number(tabOf(visit).hasVideo),
        }]
      : []
  })
}

/** How users have rated a passage, by the passage's id. */
export const ratings = new Map<string, Rating>()

/** The passages in which a part of the standard talk was told. Each contains a sentence with a talk point, and the sentence after it. */
export function stretchesOf(visit: Visit, partId: string): (ToldStretch & { audioId: string })[] {
  const part = salesParts(visit).find(({ id }) => id === partId)
  const { hasVideo } = tabOf(visit)
  return findPointHits(visit, part?.speechIds ?? []).map(({ audioId, beginTime }) => {
    const sentences = sentencesOf(audioId)
    const at = sentences.findIndex(sentence => sentence.beginTime === beginTime)
    const lines = sentences.slice(at, at + 2)
    const id = `${audioId}-${beginTime}`
    return {
      id,
      evaluate: ratings.get(id),
      audioId,
      beginTime,
      endTime: lines.at(-1)!.endTime,
      haveVideo: hasVideo && lines.some(line => regionAt(line.beginTime)),
      transcript: lines.map(({ text, beginTime, endTime }) => {
        const location = regionAt(beginTime)
        return { text, beginTime, endTime, consultantTraces: hasVideo && location ? [{ videoUrl: '/files/camera.mp4', location }] : [] }
      }),
    }
  })
}
