import type { VisitGroup } from './visitGroups'
import { reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { visitDetailInfo } from '@/api/visit'
import { withLoading } from '@/kit/feedback'

/** What `PreviewVisitAnalysis` shows: the visits, and the models that judged them last. */
export function useAnalysisChoice() {
  const analysis = reactive({ visible: false, values: [] as string[], groups: [] as VisitGroup[], open })

  async function open(visitIds: string[]): Promise<void> {
    const reply = await withLoading(visitDetailInfo(visitIds), { mask: true })
    if (!succeeded(reply))
      return
    const visits = reply.data ?? []
    analysis.groups = [{ text: '请选择模型并进行重新分析来访单', cardInfos: visits.flatMap(({ customerInfoVO }) => customerInfoVO ?? []) }]
    analysis.values = visits.flatMap(({ analyzeModels = [] }) => analyzeModels.map(({ modelId }) => modelId))
    analysis.visible = true
  }
  return analysis
}
