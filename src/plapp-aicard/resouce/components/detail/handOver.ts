import type { Purpose } from './selection'
import type { RecordingDetail, Sentence } from '@/api/audio'
import { emit } from '@/kit/events'
import { navigate } from '@/kit/pages'
import { createMacId } from '@/pl-base/utils/tools'
import { shareVoice } from '@/utils/eventNames'

/** What the page on which a script sentence is edited starts from. */
interface ScriptCut { audioId: string, rhetoricContext: string, rhetoricBeginTime: number, rhetoricEndTime: number }

const cuts = new Map<string, ScriptCut>()

/** Each is read once. */
export function takeCut(key: string): Partial<ScriptCut> {
  const cut = cuts.get(key)
  cuts.delete(key)
  return cut ?? {}
}

/** A stretch of a recording goes to colleagues, or to the script centre. */
export function handOver(purpose: Purpose, { id: audioId, userName: majorName, startTime }: RecordingDetail, sentences: Sentence[]): void {
  const { beginTime } = sentences[0]!
  const { endTime } = sentences.at(-1)!
  if (purpose === 'share')
    return emit(shareVoice, { audioId, beginTime, endTime, duration: endTime - beginTime, majorName, startTime })
  const paramsId = createMacId('editData')
  cuts.set(paramsId, { audioId, rhetoricContext: sentences.map(({ text }) => text).join(''), rhetoricBeginTime: beginTime, rhetoricEndTime: endTime })
  navigate('/plapp-aicard/resouce/edit-book', { paramsId })
}
