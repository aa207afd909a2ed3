import type { NavType } from './navMenus'
import type { CustomerIds, TavoId } from '@/api/customerDetail'
import { fetchCusAudiosApi, whiteSketchApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { toast, withLoading } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { withQuery } from '@/kit/query'
import { verifyEstateByProduction } from '@/pl-base/session/rights'
import { openInSisterApp } from './sisterAppPages'

interface Page {
  tavoId: TavoId
  ids: () => CustomerIds
  gate: () => Promise<boolean>
  openDescription: () => void
  openMemo: () => void
  openOverview: (audioIds: string[]) => void
  startMeeting: () => Promise<void>
}

const gated: NavType[] = ['corvane-follow-up', 'corvane-edit', 'plate', 'bind', 'check', 'visiting']

const toastNoData = () => toast('暂无数据')

/** The actions of the bar at the foot of the page. If the system behind an entry doesn't know the customer, a toast says so. */
export function useBottomLinks({ tavoId, ids, gate, openDescription, openMemo, openOverview, startMeeting }: Page) {
  async function recordingIds(): Promise<string[]> {
    const { voice: cusId } = ids()
    const reply = cusId ? await whileHere(fetchCusAudiosApi({ cusId })) : { code: 0, data: [] }
    if (!reply || !succeeded(reply))
      return []
    const recordings = reply.data ?? []
    if (!recordings.length)
      toast('暂无录音数据')
    return recordings.map(({ id }) => id)
  }

  async function openLyrics() {
    if (!ids().dizev)
      return toast('暂无白描数据')
    const access = await verifyEstateByProduction({ production: 'dizev' })
    if (!access || access.code !== '0')
      return
    const reply = await whileHere(whiteSketchApi({ tavoId }))
    if (!reply || !succeeded(reply))
      return
    if (!reply.data?.sketch)
      return toast('暂无白描数据')
    const audioIds = await recordingIds()
    if (audioIds.length)
      openOverview(audioIds)
  }

  async function openRecordings() {
    const id = await recordingIds()
    if (id.length)
      await verifyEstateByProduction({ production: 'card', redirectUrl: withQuery('/plapp-aicard/resouce/detail', { id, showVideo: 1 }) })
  }

  const openVisits = (type: 'bind' | 'visiting') => ids().voice
    ? verifyEstateByProduction({ production: 'card', redirectUrl: withQuery('/plapp-aicard/customer-list/index', { type, cusId: ids().voice }) })
    : toastNoData()

  function openSisterAppPage(page: 'follow' | 'detail') {
    const { third } = ids()
    return third ? openInSisterApp(page, third) : toastNoData()
  }

  const actions: Record<NavType, () => unknown> = {
    'portrait': openDescription,
    'lyrics': () => withLoading(openLyrics, { mask: true }),
    'remark': openMemo,
    'plate': () => ids().dizev
      ? verifyEstateByProduction({ production: 'dizev', redirectUrl: withQuery('/plapp-beta/third/customerTrimDetails/index', { tavoId, customerId: ids().dizev }) })
      : toastNoData(),
    'bind': () => openVisits('bind'),
    'check': () => withLoading(openRecordings, { mask: true }),
    'visiting': () => openVisits('visiting'),
    'corvane-follow-up': () => openSisterAppPage('follow'),
    'corvane-edit': () => openSisterAppPage('detail'),
    'reception-pro': () => withLoading(startMeeting, { mask: true }),
  }

  return async function onBottomLink(type: NavType): Promise<void> {
    if (!gated.includes(type) || await gate())
      await actions[type]()
  }
}
