import type { NavType } from './navMenus'
import type { TavoId } from '@/api/customerDetail'
import { fetchCusAudiosApi, whiteSketchApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { withQuery } from '@/kit/query'
import { verifyEstateByProduction } from '@/pl-base/session/rights'
import { openInSisterApp } from '../sisterApp'

interface Page {
  tavoId: TavoId
  ids: Record<string, string>
  gate: () => Promise<boolean>
  openDescription: () => void
  openMemo: () => void
  openOverview: (audioIds: string[]) => void
  startReception: () => void
}

const gated: NavType[] = ['corvane-follow-up', 'corvane-edit', 'plate', 'bind', 'check', 'visiting']

/** What the entries of the bar at the foot do; those for a system that doesn't know the customer do nothing. */
export function useBottomLinks({ tavoId, ids, gate, openDescription, openMemo, openOverview, startReception }: Page) {
  async function recordingIds(): Promise<string[]> {
    const reply = ids.AI_VOICE ? await fetchCusAudiosApi({ cusId: ids.AI_VOICE }) : undefined
    const found = succeeded(reply) ? reply!.data ?? [] : []
    if (!found.length)
      toast('暂无录音数据')
    return found.map(({ id }) => id)
  }

  async function openLyrics() {
    const access = ids.DIZEV && await verifyEstateByProduction({ production: 'dizev' })
    if (!access || access.code !== '0')
      return
    const reply = await whiteSketchApi({ tavoId })
    if (!succeeded(reply))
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

  const openVisits = (type: 'bind' | 'visiting') => ids.AI_VOICE
    && verifyEstateByProduction({ production: 'card', redirectUrl: withQuery('/plapp-aicard/customer-list/index', { type, cusId: ids.AI_VOICE }) })

  const actions: Record<NavType, () => unknown> = {
    'portrait': openDescription,
    'lyrics': openLyrics,
    'remark': openMemo,
    'plate': () => ids.DIZEV && verifyEstateByProduction({ production: 'dizev', redirectUrl: withQuery('/plapp-beta/third/customerTrimDetails/index', { tavoId, customerId: ids.DIZEV }) }),
    'bind': () => openVisits('bind'),
    'check': openRecordings,
    'visiting': () => openVisits('visiting'),
    'corvane-follow-up': () => ids.third && openInSisterApp('follow', ids.third),
    'corvane-edit': () => ids.third && openInSisterApp('detail', ids.third),
    'reception-pro': startReception,
  }

  return async function onBottomLink(type: NavType): Promise<void> {
    if (!gated.includes(type) || await gate())
      await actions[type]()
  }
}
