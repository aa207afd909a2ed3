import type { InjectionKey } from 'vue'
import type { VisitDetailData, VisitRecord } from '@/api/visit'
import type { PageQueries } from '@/kit/query'
import { inject, provide, reactive } from 'vue'
import { succeeded, wasProcessed } from '@/api/endpoint'
import { authorizedList, fetchDealStatusWhiteApi, fetchVisitDetailApi } from '@/api/visit'
import { useLatest } from '@/components/list/useLatest'
import { repeatWhile } from '@/components/repeatWhile'
import { usePageShown, useQuery } from '@/kit/pages'
import { getUserInfoSync } from '@/pl-base/utils/storage'

interface VisitPage extends Required<VisitDetailData> {
  /** Why the user may not see the visit. */
  errorMsg: string
  /** The request failed, but the server has not refused it: the next try may succeed. */
  isLost: boolean
  /** Whether the user may change the customer's deal status. */
  canSetDeal: boolean
  load: () => Promise<void>
}

const key: InjectionKey<VisitPage> = Symbol('visit')

const ANALYSING = 1
const POLL_MS = 5000

const lost = { errorMsg: '', isLost: true }

/** Checks a user who opens the visit from a chat message. They must be one of its consultants, or be allowed to see the data of one of them. */
async function maySee({ majorSaleUser, minorSaleUsers = [] }: VisitRecord): Promise<boolean> {
  const ids = [majorSaleUser, ...minorSaleUsers].map(user => user?.id)
  return ids.includes(getUserInfoSync().id!) || (await authorizedList()).some(({ userId }) => ids.includes(userId))
}

/** Loads the visit of this page. The page's components get it from `useVisit`, and change it after the server has accepted the change. */
export function provideVisit(): VisitPage {
  const { id, hasImChat } = useQuery<PageQueries['/plapp-aicard/visitorDetail/customer']>()
  const page = reactive({ errorMsg: '', isLost: false, canSetDeal: false, models: [], audios: [], cards: [], load } as unknown as VisitPage)

  const { load: fetchVisit } = useLatest(async () => {
    const reply = await fetchVisitDetailApi({ id })
    if (!wasProcessed(reply))
      return lost
    if (!succeeded(reply) || !reply.data?.visit)
      return { errorMsg: reply.msg || '获取失败', isLost: false }
    const allowed = hasImChat !== 'im' || await maySee(reply.data.visit).catch(() => undefined)
    if (allowed === undefined)
      return lost
    if (!allowed)
      return { errorMsg: '您不是该客户的顾问，无权查看客户数据', isLost: false }
    const { visit, customer, models = [], audios = [], cards = [], ...rights } = reply.data
    return {
      errorMsg: '',
      isLost: false,
      ...rights,
      visit: { ...visit, majorSaleUser: visit.majorSaleUser ?? {}, minorSaleUsers: visit.minorSaleUsers ?? [] },
      customer: customer ?? {},
      models,
      audios,
      cards,
    }
  }, { shown: () => [page.visit, page.customer] })
  const { load: fetchDealRight } = useLatest(fetchDealStatusWhiteApi)
  async function load() {
    fetchDealRight().then(allowed => page.canSetDeal = allowed ?? page.canSetDeal)
    Object.assign(page, await fetchVisit())
  }

  // While a visit is being analysed, the page asks the server every few seconds until the analysis is done. After a failed request it stops until the user comes back.
  const shown = usePageShown()
  repeatWhile(() => shown.value && !page.errorMsg && !page.isLost && page.visit?.analyzeStatus === ANALYSING, async () => {
    const reply = await fetchVisitDetailApi({ id })
    if (succeeded(reply) && reply.data?.visit?.analyzeStatus !== ANALYSING)
      load()
    return succeeded(reply)
  }, POLL_MS)

  provide(key, page)
  return page
}

export const useVisit = () => inject(key)!
