import type { Recall } from '@/api/assessment'
import { fetchCusVoiceAudioApi } from '@/api/assessment'
import { toast } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { withQuery } from '@/kit/query'
import { verifyEstateByProduction } from '@/pl-base/session/rights'
import { hasQuotingModel } from '@/pl-base/session/roles'
import { textOf } from '@/utils/answers'

const sources = ['GPT', 'DIALOGUE', 'AI_AUXILIARY_PORTRAIT']

/** Whether the user can read or hear the words from which an answer was taken. */
export function hasEvidence({ priorityCode, textFragment }: Recall) {
  return (sources.includes(priorityCode) && Boolean(textFragment)) || (priorityCode === 'GPT' && !hasQuotingModel())
}

type Found = Awaited<ReturnType<typeof fetchCusVoiceAudioApi>>
type Hit = Found[0]['hitItemList'][0]

const isAbout = (name: string) => ({ speechList }: Hit) => speechList?.some(({ speechName, speechId }) => speechName === name && speechId)

/** The recordings that contain one of the talk points in `names`, and the time of the first hit. `isValidTime` returns whether a time is valid: some servers send 0 for a missing time. */
export function recordingsWith(
  names: string[],
  recordings: Found,
  isValidTime: (beginTime: number) => boolean = Boolean,
): { ids: string[], startTime?: number } {
  const hits = recordings.flatMap(({ audioId, hitItemList = [] }) => names
    .flatMap(name => hitItemList.filter(isAbout(name)))
    .map(({ beginTime }) => ({ audioId, beginTime })))
  const first = hits.find(({ beginTime }) => isValidTime(beginTime))
  return { ids: [...new Set(hits.map(({ audioId }) => audioId))], startTime: first?.beginTime }
}

/** Opens the recordings that contain the talk points of a recalled answer. */
export async function openRecordings(recall: Recall, customerId?: string): Promise<void> {
  if (!customerId)
    return
  const recordings = await whileHere(fetchCusVoiceAudioApi({ customerId })).catch(() => undefined)
  if (!recordings?.length)
    return
  const { ids, startTime } = recordingsWith(textOf(recall).split(','), recordings)
  if (ids.length)
    await verifyEstateByProduction({ production: 'card', redirectUrl: withQuery('/plapp-aicard/resouce/detail', { id: ids.join(','), startTime }) })
  else
    toast('暂无音频')
}
