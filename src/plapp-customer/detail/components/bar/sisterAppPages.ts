import type { ThirdId } from '@/api/customerDetail'
import { outCorvaneQueryCus } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { openSisterApp } from '@/components/customer/sisterApp'
import { toast } from '@/kit/feedback'
import { navigate, whileHere } from '@/kit/pages'
import { toQueryString, withQuery } from '@/kit/query'
import { getCVNTab } from '@/pl-base/menus'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'

const AREA = 'plapp-cvn'
const pages = { follow: 'visitorFollowUp', detail: 'clienteleEdit' }

/** Opens the sister app in a tab of this app: the tab signs the user in, and then opens the page. */
async function openInTab(tab: string, pathType: keyof typeof pages, oppId: ThirdId): Promise<void> {
  const reply = await whileHere(outCorvaneQueryCus({ oppId }))
  if (!reply)
    return
  if (!succeeded(reply) || !reply.data)
    return toast('获取cusId失败')
  const { id: userId, tenant, phone } = getUserInfoSync()
  await navigate(tab, {
    role: 'ZYGW',
    sourceType: 'business',
    estateId: getEstateInfoSync().id,
    tenantId: tenant.id,
    userId,
    phone,
    redirect: withQuery(`/${AREA}/plappPage/pages/${pages[pathType]}/index`, { oppId }),
    cusId: reply.data,
  })
}

/** Opens a customer's page in the sister app: their follow-ups, or their data. */
export function openInSisterApp(pathType: keyof typeof pages, oppId: ThirdId) {
  const { pagePath } = getCVNTab() as { pagePath: string | null }
  return pagePath ? openInTab(pagePath, pathType, oppId) : openSisterApp(`pellow://?${toQueryString({ pathType, oppId })}`)
}
