import type { Visit } from './visits'
import type { FocusPoint } from '@/api/customerCards'
import { createChance } from './chance'
import { recordings } from './recordings'
import { visitOfRecording } from './visits'

/** What customers say when something matters to them, and when it speaks against buying. */
const words = {
  focus: ['换个大', '学区', '初中', '户型', '客厅', '冰箱', '地铁', '停车位', '首付', '中间楼层'],
  resistance: ['明年又变', '超预算', '便宜两千', '不好说'],
}
export type PointKind = keyof typeof words

interface PointFact extends Omit<FocusPoint, 'isNew' | 'focus'> { kind: PointKind, customerId: string, visit: Visit }

const { happens } = createChance(20260520)

/** The phrase that holds the word, as the customer put it. */
const phraseWith = (word: string, text: string) => text.split(/[，。？]/).find(phrase => phrase.includes(word))!

export const focusPoints: PointFact[] = recordings.flatMap(({ id, url, transcriptList }) => {
  const visit = visitOfRecording(id)
  if (!visit)
    return []
  return transcriptList.flatMap(({ role, text, beginTime, endTime }, at) => (Object.keys(words) as PointKind[]).flatMap((kind): PointFact[] => {
    const word = words[kind].find(word => role !== -1 && text.includes(word))
    return word && happens(0.6)
      ? [{
          id: `${id}-${kind}-${beginTime}`,
          kind,
          customerId: visit.customerId,
          visit,
          valueStr: phraseWith(word, text),
          audios: [{ id, fileId: { id, url } }],
          beginTime,
          endTime,
          textFragment: transcriptList.slice(Math.max(0, at - 1), at + 2).map(({ text }) => text).join(''),
        }]
      : []
  }))
})

/** Who deletes a point says why, which helps the model. */
export function dropPoint(id: string): void {
  focusPoints.splice(focusPoints.findIndex(point => point.id === id), 1)
}
