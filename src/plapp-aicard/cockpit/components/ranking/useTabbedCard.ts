import type { RankQuery } from './rankPageParams'
import { computed, reactive, ref } from 'vue'
import { onShow } from '@/kit/pages'
import { useCockpitCard } from '../useCockpitCard'

type Request<Out> = (query: RankQuery) => Promise<Out>

/** A card with a list under each tab, and perhaps totals above. When the list or the totals could not be read, "try again" asks for both. */
export function useTabbedCard<Tab extends string, List, Totals>(
  query: () => RankQuery,
  tabs: Record<Tab, Request<List>>,
  sum: Request<Totals> = async () => undefined as Totals,
) {
  const chosen = ref<string>(Object.keys(tabs)[0]!)
  const totals = useCockpitCard(query, sum)
  const list = useCockpitCard(
    () => ({ tab: chosen.value as Tab, query: query() }),
    async ({ tab, query }) => ({ tab, content: await tabs[tab](query) }),
  )
  const reload = () => [totals, list].forEach(part => part.reload())

  return reactive({
    chosen,
    totals: computed(() => totals.current),
    list: computed(() => list.data),
    frame: reactive({
      data: computed(() => list.data),
      error: computed(() => list.error ?? totals.error),
      loading: computed(() => list.loading),
      reload,
    }),
    /** A tap on the tab that is open loads its list again. */
    choose(tab: string | number) {
      if (tab === chosen.value)
        list.reload()
      chosen.value = String(tab)
    },
    reload,
    /** For cards whose figures the user can change on the pages that the card opens. */
    refreshOnShow: () => onShow(reload),
  })
}
