import type { VisitCard } from '@/api/visitList'
import type { Labels } from '@/utils/types'
import { ANALYSED } from '@/utils/labels/visit'

const analysis: Labels = { '0': '未分析', '1': '分析中', '11': '转写中', '22': '转写成功', '-11': '转写失败', '-1': '分析失败' }
const sync: Labels = { 1: '无录音', 2: '等待同步', 3: '同步中' }

export interface RecordingState { text: string, look: 'grey' | 'neutral' | 'red', waits?: true }

/** The state of a visit's recording. `result`: which figure an analysed recording shows. `none`: the text for a visit without a recording. */
export function recordingState(
  { audioCount, analyzeStatus, compRate = 0, waitSyncState }: Partial<VisitCard['visit']>,
  result: 'audioNumber' | 'compRate',
  none = '无录音',
): RecordingState {
  // The server sends both as numbers or as text.
  const isBound = Number(audioCount) > 0
  if (isBound && Number(analyzeStatus) === ANALYSED)
    return { text: result === 'compRate' ? `${compRate}%` : String(audioCount), look: 'grey' }
  const text = isBound && analysis[String(analyzeStatus)]
  if (text)
    return { text, look: 'neutral' }
  return waitSyncState ? { text: sync[waitSyncState] ?? '无录音', look: 'neutral', waits: true } : { text: none, look: 'red' }
}
