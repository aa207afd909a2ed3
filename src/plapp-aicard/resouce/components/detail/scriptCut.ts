import type { RecordingDetail, Sentence } from '@/api/audio'
import { navigate } from '@/kit/pages'
import { createMacId } from '@/pl-base/utils/tools'

/** The part of a recording that the user turns into a sentence of a script. */
export interface ScriptCut { audioId: string, rhetoricContext: string, rhetoricBeginTime: number, rhetoricEndTime: number }

const cuts = new Map<string, ScriptCut>()

/** For the page that `editScript` opens: returns the part that the user has chosen. It can be read only once. */
export function takeCut(key: string): Partial<ScriptCut> {
  const cut = cuts.get(key)
  cuts.delete(key)
  return cut ?? {}
}

/** Opens the page on which the user turns these sentences of a recording into a sentence of a script. */
export function editScript({ id: audioId }: RecordingDetail, sentences: Sentence[]): void {
  const paramsId = createMacId('editData')
  cuts.set(paramsId, {
    audioId,
    rhetoricContext: sentences.map(({ text }) => text).join(''),
    rhetoricBeginTime: sentences[0]!.beginTime,
    rhetoricEndTime: sentences.at(-1)!.endTime,
  })
  navigate('/plapp-aicard/resouce/edit-book', { paramsId })
}
