import type { DemandPoint, FigureType, MissedPoint, ReportVisit, SpeechModel, TagDimension } from '@/api/report'
import { reactive } from 'vue'
import { getNoSelectDemand, getNoSelectSpeech, getReportDemand, getReportPortrait, getReportSpeech } from '@/api/report'
import { useLatest } from '@/components/list/useLatest'
import { withLoading } from '@/kit/feedback'

/** What the analysis found in a visit for one figure, and which points it did not find. */
interface Findings {
  type: FigureType
  speechList: SpeechModel[]
  demandList: DemandPoint[]
  portraitList: TagDimension[]
  missed: MissedPoint[]
}

type FindingsRequest = (visit: { visitId: string }) => Promise<Partial<Findings>>

/** When the found points can't be read, the dialog opens without them. When the missed points or the labels can't be read, it doesn't open. */
const orNone = async <T>(list: Promise<T[] | null>) => await list.catch(() => null) ?? []
const requests: Record<FigureType, FindingsRequest> = {
  1: async visit => ({ demandList: await orNone(getReportDemand(visit)), missed: await getNoSelectDemand(visit) ?? [] }),
  2: async visit => ({ speechList: await orNone(getReportSpeech(visit)), missed: await getNoSelectSpeech(visit) ?? [] }),
  3: async visit => ({ portraitList: await getReportPortrait(visit) ?? [] }),
}

export function useFindings() {
  const none: Findings = { type: '2', speechList: [], demandList: [], portraitList: [], missed: [] }
  const shown = reactive({ visible: false, entry: undefined as ReportVisit | undefined, ...none, open })
  const { load } = useLatest((type: FigureType, visitId: string) => requests[type]({ visitId }))

  async function open(type: FigureType, entry: ReportVisit): Promise<void> {
    const findings = await withLoading(load(type, entry.visitInfo.id), { mask: true })
    if (findings)
      Object.assign(shown, none, findings, { visible: true, type, entry })
  }
  return shown
}
