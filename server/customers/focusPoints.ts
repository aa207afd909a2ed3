import type { Recording } from '../recordings/recordings'
import type { Visit } from '../visits/visits'
import type { FocusPoint } from '@/api/customerCards'
import { createRandom } from '../core/random'
import { recordingOf, withoutRepeats } from '../recordings/recordings'

/** Words that show what matters to customers (`focus`) or keeps them from buying (`resistance`), each with its class. */
const words = {
  focus: { 换个大: '户型', 学区: '学区', 初中: '学区', 户型: '户型', 客厅: '户型', 冰箱: '户型', 地铁: '交通', 停车位: '车位', 首付: '付款', 中间楼层: '楼层' },
  resistance: { 明年又变: '学区不确定', 超预算: '价格超预算', 便宜两千: '竞品更便宜', 不好说: '担心不保值' },
}
export type PointKind = keyof typeof words

/** The share of recordings in which such words count as an objection, by class, so that customers differ. */
const shares: Record<string, number> = { 学区不确定: 0.35, 价格超预算: 0.55, 竞品更便宜: 0.4, 担心不保值: 0.2 }
const DEFAULT_SHARE = 0.6

export interface PointFact extends Omit<FocusPoint, 'isNew' | 'focus'> { kind: PointKind, className: string }

/** The customer's phrase that contains the word. */
const phraseWith = (word: string, text: string) => text.split(/[，。？]/).find(phrase => phrase.includes(word))!

function findPoints({ id, url, transcriptList }: Recording): PointFact[] {
  const sentences = withoutRepeats(transcriptList)
  // Each recording has random numbers of its own, so the result doesn't depend on which recording is analysed first.
  const { randomBool } = createRandom(Number(id) || 0)
  return sentences.flatMap(({ role, text, beginTime, endTime }, at) => (Object.keys(words) as PointKind[]).flatMap((kind): PointFact[] => {
    const [word, className] = Object.entries(words[kind]).find(([word]) => role !== -1 && text.includes(word)) ?? []
    return word && className && randomBool(shares[className] ?? DEFAULT_SHARE)
      ? [{
          id: `${id}-${kind}-${beginTime}`,
          kind,
          className,
          valueStr: phraseWith(word, text),
          audios: [{ id, fileId: { id, url } }],
          beginTime,
          endTime,
          textFragment: sentences.slice(Math.max(0, at - 1), at + 2).map(({ text }) => text).join(''),
        }]
      : []
  }))
}

export const pointsByRecording = new Map<string, PointFact[]>()

/** Analyses a recording when its points are first needed. */
function pointsIn(recordingId: string): PointFact[] {
  if (!pointsByRecording.has(recordingId))
    pointsByRecording.set(recordingId, findPoints(recordingOf(recordingId)!))
  return pointsByRecording.get(recordingId)!
}

export function pointsOfVisit({ recordingIds }: Visit, kind: PointKind): PointFact[] {
  return recordingIds.flatMap(pointsIn).filter(point => point.kind === kind)
}

export const pointOf = (id: string) => [...pointsByRecording.values()].flat().find(point => point.id === id)

/** The user also gives a reason, which this back end doesn't need. */
export function removePoint({ id, audios }: PointFact): void {
  const recordingId = audios[0]!.id
  pointsByRecording.set(recordingId, pointsIn(recordingId).filter(point => point.id !== id))
}
