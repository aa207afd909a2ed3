import type { InjectionKey, Ref } from 'vue'
import { computed, inject, reactive, ref, watch } from 'vue'
import { useLatest } from '@/components/list/useLatest'

/** Whether a card is on the screen, or will be soon. */
export const cardIsNear: InjectionKey<Readonly<Ref<boolean>>> = Symbol('cardIsNear')

/** How often the user has tapped "try again" on a card. */
export const cardTries: InjectionKey<Ref<number>> = Symbol('cardTries')

/**
 * Loads what a card shows: when the card comes near the screen, and again when
 * the query changes. While `query` returns undefined, nothing is requested.
 */
export function useCockpitCard<In, Out>(query: () => In | undefined, request: (query: In) => Promise<Out>) {
  const near = inject(cardIsNear, ref(true))
  const queryKey = computed(() => JSON.stringify(query()))
  const requestedKey = ref<string>()
  const { data: answer, loading, error, load } = useLatest(async (own: In) => ({ to: JSON.stringify(own), data: await request(own) }))
  const isAnswered = computed(() => answer.value !== undefined && answer.value.to === queryKey.value)

  function reload() {
    const now = query()
    if (now === undefined)
      return
    requestedKey.value = queryKey.value
    load(now)
  }
  watch([near, queryKey], ([isNear, key], [, former]) => {
    // While the card is off the screen, the user may choose another period and come back to this one: then it counts anew, too.
    if (!isNear && key !== former)
      requestedKey.value = undefined
    if (isNear && requestedKey.value !== key)
      reload()
  }, { immediate: true })
  // "Try again" also repeats the card's other failed requests, such as the options of its pickers.
  watch(inject(cardTries, ref(0)), () => error.value && !loading.value && reload())

  return reactive({
    /** The last answer. It stays until the next answer arrives, even if the user has chosen another period. */
    data: computed(() => answer.value?.data),
    /** The answer to the current query; undefined until it has arrived. */
    current: computed(() => isAnswered.value ? answer.value?.data : undefined),
    /** A refresh that fails shows no error: the card keeps its answer. */
    error: computed(() => isAnswered.value || loading.value ? undefined : error.value),
    /** True until the current query is answered. While a card is only refreshed, it stays visible. */
    loading: computed(() => !isAnswered.value && (loading.value || queryKey.value === undefined || requestedKey.value !== queryKey.value)),
    /** True during every request, also a refresh. */
    isReading: loading,
    reload,
  })
}

export type CockpitCardState = Pick<ReturnType<typeof useCockpitCard>, 'data' | 'error' | 'loading' | 'reload'>
