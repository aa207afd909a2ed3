import type { InjectionKey } from 'vue'
import type { VisitDetailData, VisitRecord } from '@/api/visit'
import { inject, provide, reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { authorizedList, fetchVisitDetailApi } from '@/api/visit'
import { useLatest } from '@/components/list/useLatest'
import { useQuery } from '@/kit/pages'
import { getUserInfoSync } from '@/pl-base/utils/storage'

interface VisitPage extends Required<VisitDetailData> {
  /** Stands in place of the visit. */
  errorMsg: string
  load: () => Promise<void>
}

const key: InjectionKey<VisitPage> = Symbol('visit')

/** Who is told of a visit by a message may have lost it since, or never had it. */
async function maySee({ majorSaleUser, minorSaleUsers }: VisitRecord): Promise<boolean> {
  const ids = [majorSaleUser, ...minorSaleUsers].map(({ id }) => id)
  return ids.includes(getUserInfoSync().id!) || (await authorizedList()).some(({ userId }) => ids.includes(userId))
}

/** The visit that the page is about: its parts read it by `useVisit`, and change it once the server agreed. */
export function provideVisit(): VisitPage {
  const { id, hasImChat } = useQuery<{ id: string, hasImChat?: string }>()
  const page = reactive({ errorMsg: '', models: [], audios: [], cards: [], load } as unknown as VisitPage)

  const { load: ask } = useLatest(async () => {
    const reply = await fetchVisitDetailApi({ id })
    if (!succeeded(reply) || !reply.data?.visit)
      return { errorMsg: reply.msg || '获取失败' }
    if (hasImChat === 'im' && !await maySee(reply.data.visit).catch(() => false))
      return { errorMsg: '您不是该客户的顾问，无权查看客户数据' }
    const { visit, customer, models = [], audios = [], cards = [], ...rights } = reply.data
    return {
      errorMsg: '',
      ...rights,
      visit: { ...visit, majorSaleUser: visit.majorSaleUser ?? {}, minorSaleUsers: visit.minorSaleUsers ?? [] },
      customer: customer ?? {},
      models,
      audios,
      cards,
    }
  })
  async function load() {
    Object.assign(page, await ask())
  }

  provide(key, page)
  return page
}

export const useVisit = () => inject(key)!
