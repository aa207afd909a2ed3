import type { ComputedRef, InjectionKey } from 'vue'
import type { AnalysisCard, CardContent, CardType } from '@/api/visit'
import { computed, inject, provide, watch } from 'vue'
import { fetchVisitCardDataApi } from '@/api/visit'
import { useLatest } from '@/components/list/useLatest'
import { useVisit } from './useVisit'

/** What the user chose on a card. */
interface Choice { modelId?: string, sceneId?: string }

const key: InjectionKey<ReturnType<typeof provideCardData>> = Symbol('card')

/** Loads the content of one analysis card, and provides it to the card. */
export function provideCardData(card: () => AnalysisCard) {
  const page = useVisit()
  const { data, error, loading, load } = useLatest(async (choice: Choice = {}) => {
    const answer = await fetchVisitCardDataApi({ visitId: page.visit.id, cardId: card().id, modelId: '', sceneId: '', ...choice })
    return { choice, content: answer?.data }
  })
  // When the visit has been loaded again, its cards load their content again. The user's choice on each card stays.
  watch(card, () => load(data.value?.choice), { immediate: true })

  const cardData = { content: computed(() => data.value?.content), choice: computed(() => data.value?.choice), error, loading, load }
  provide(key, cardData)
  return cardData
}

/** For the card inside a `CardPlace`: returns its content. */
export function useCardData<Type extends CardType>() {
  const { content, ...card } = inject(key)!
  return { ...card, content: content as ComputedRef<CardContent[Type] | undefined> }
}
