import type { PortraitCard } from './cards'
import type { PortraitScope } from '@/api/portrait'
import { computed, ref, shallowRef } from 'vue'
import { fetchGraphApi, fetchGraphListApi, graphIntellijClass } from '@/api/portrait'
import { onUnload } from '@/kit/pages'
import { logFailure } from '@/pl-base/utils/log'
import { UNKNOWN } from '@/utils/conditions'
import { fieldOf, newCard, slicesOf } from './cards'

const DEFAULT_LIMIT = 15

/** The cards of a portrait. Their charts are requested one after another, from the top. */
export function useCards(scope: () => PortraitScope, only: () => string | undefined) {
  const cards = shallowRef<PortraitCard[]>([])
  const limit = ref(DEFAULT_LIMIT)
  /** True until the first chart is loaded. */
  const loading = ref(false)
  const error = shallowRef<unknown>()
  let lastRequestId = 0
  /** The scope with which the cards on the screen were requested. */
  let shownScope = ''
  onUnload(() => lastRequestId++)

  function change(id: string, changes: Partial<PortraitCard>): void {
    cards.value = cards.value.map(card => card.id === id ? { ...card, ...changes } : card)
  }

  async function loadChart(card: PortraitCard): Promise<void> {
    const requestId = lastRequestId
    const chart = await fetchGraphApi({ ...fieldOf(card), ...scope() })
    if (requestId === lastRequestId)
      change(card.id, { count: chart?.count ?? 0, slices: slicesOf(chart) })
  }

  /** Only the newest call counts. `silent`: the old cards stay on the screen until the new ones are loaded. */
  async function load({ silent = false } = {}): Promise<void> {
    const requestId = ++lastRequestId
    const requestedScope = JSON.stringify(scope())
    loading.value = !silent
    error.value = undefined
    try {
      const answer = await fetchGraphListApi({ ...scope(), fromApp: true })
      if (requestId !== lastRequestId)
        return
      shownScope = requestedScope
      const former = new Map(cards.value.map(card => [card.id, card.chartType]))
      limit.value = answer?.limit || DEFAULT_LIMIT
      cards.value = (answer?.graphList ?? [])
        .filter(({ fieldCode }) => !only() || fieldCode === only())
        .map(newCard)
        .map(card => ({ ...card, chartType: former.get(card.id) ?? card.chartType }))
      for (const card of cards.value.slice(0, limit.value)) {
        await loadChart(card)
        if (requestId !== lastRequestId)
          return
        loading.value = false
      }
    }
    catch (reason) {
      if (requestId !== lastRequestId)
        return
      error.value = reason ?? true
      // The old cards show another period or filter, so they are removed.
      if (shownScope !== requestedScope)
        cards.value = []
    }
    finally {
      if (requestId === lastRequestId)
        loading.value = false
    }
  }

  async function classify({ id, fieldCode, fieldName, count, slices = [] }: PortraitCard): Promise<void> {
    const requestId = lastRequestId
    change(id, { classifying: true })
    try {
      const values = slices.filter(({ code }) => code !== UNKNOWN)
      const answer = await graphIntellijClass({ key: scope().key, fieldCode, fieldName, total: count, values })
      if (requestId === lastRequestId)
        change(id, { classes: (answer?.classes ?? []).map(({ name, count }) => ({ name, value: count })) })
    }
    catch (error) {
      logFailure('graphIntellijClass', error)
    }
    change(id, { classifying: false })
  }

  return {
    cards,
    main: computed(() => cards.value.slice(0, limit.value)),
    further: computed(() => cards.value.slice(limit.value)),
    loading,
    error,
    load,
    loadChart,
    classify,
    toggle: ({ id, chartType }: PortraitCard) => change(id, { chartType: chartType === 'bars' ? 'ring' : 'bars' }),
  }
}
