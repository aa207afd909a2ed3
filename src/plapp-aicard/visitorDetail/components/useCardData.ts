import type { AnalysisCard, CardContent, CardType } from '@/api/visit'
import { computed, watch } from 'vue'
import { fetchVisitCardDataApi } from '@/api/visit'
import { useLatest } from '@/components/list/useLatest'
import { useVisit } from './useVisit'

/** What the analysis says on one card. A visit that is loaded again brings new cards, which load again too. */
export function useCardData<Type extends CardType>(card: () => AnalysisCard) {
  const page = useVisit()
  const { data, load } = useLatest((choice: { modelId?: string, sceneId?: string } = {}) =>
    fetchVisitCardDataApi({ visitId: page.visit.id, cardId: card().id, modelId: '', sceneId: '', ...choice }))
  watch(card, () => load())

  page.awaited++
  load().then(() => page.awaited--)
  return { content: computed(() => data.value?.data as CardContent[Type] | undefined), load }
}
