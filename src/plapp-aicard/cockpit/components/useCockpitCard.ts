import type { InjectionKey, Ref } from 'vue'
import { computed, inject, reactive, ref, watch } from 'vue'
import { useLatest } from '@/components/list/useLatest'

/** Whether a card is on the screen, or will be soon. */
export const cardIsNear: InjectionKey<Readonly<Ref<boolean>>> = Symbol('cardIsNear')

/**
 * What a card shows: asked for when the card comes near the screen, and anew
 * whenever the query says something else. Without a query there is nothing to
 * ask yet.
 */
export function useCockpitCard<In, Out>(query: () => In | undefined, request: (query: In) => Promise<Out>) {
  const near = inject(cardIsNear, ref(true))
  const { data, loading, error, load } = useLatest(request)
  const wanted = computed(() => JSON.stringify(query()))
  const asked = ref<string>()

  function reload() {
    const now = query()
    if (now === undefined)
      return
    asked.value = wanted.value
    load(now)
  }
  watch([near, wanted], () => {
    if (near.value && asked.value !== wanted.value)
      reload()
  }, { immediate: true })

  return reactive({ data, error, loading: computed(() => loading.value || wanted.value === undefined || asked.value !== wanted.value), reload })
}

export type CockpitCardState = Pick<ReturnType<typeof useCockpitCard>, 'data' | 'error' | 'loading' | 'reload'>
