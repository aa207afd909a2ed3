import type { BadgeModel } from '@/api/device'
import type { WaitingRecording } from '@/api/visitManager'
import type { BadgeNotice } from '@/components/badge/badgeNotices'
import { succeeded } from '@/api/endpoint'
import { ignoreAllReceive, ignoreReceive, receiveList } from '@/api/virtualVisit'
import { fetchIgnoreAudioAllApi, fetchIgnoreAudioApi, fetchVisitAudioPageApi, managerWifiStatus, msgNoConnote } from '@/api/visitManager'
import { navigate } from '@/kit/pages'
import { ignoreSecondTap } from '@/kit/taps'
import { badgeKind } from '@/utils/badgeKind'
import { badgeState } from '@/work/reception'

interface Paging { page: number, size: number }

/** The two services that deliver recordings without a visit order. `relay` belongs to the badge's maker. */
export const sources = {
  manager: {
    tag: 0,
    origin: '工牌录音',
    list: fetchVisitAudioPageApi,
    ignore: fetchIgnoreAudioApi,
    ignoreAll: fetchIgnoreAudioAllApi,
    page: '/plapp-aicard/aiCard/virtual-visit-list',
  },
  relay: {
    tag: 1,
    origin: '云端录音',
    list: (paging: Paging) => receiveList({ ...paging, status: 0 }),
    ignore: ignoreReceive,
    ignoreAll: ignoreAllReceive,
    page: '/plapp-aicard/aiCard/virtual-visit-list-zizoda',
  },
}

export type Source = keyof typeof sources

/** Ignores one recording, or all. The next row then moves under the finger: the second tap of a double tap must not ignore that row. */
export function useIgnore(source: Source, ignored: (info?: WaitingRecording) => Promise<unknown>) {
  const { ignore, ignoreAll } = sources[source]
  return async (info?: WaitingRecording): Promise<void> => {
    ignoreSecondTap()
    if (succeeded(await (info ? ignore({ id: info.id }) : ignoreAll())))
      await ignored(info)
  }
}

export const hasPlayableRecording = ({ mateAudioId }: WaitingRecording) => Boolean(mateAudioId) && mateAudioId !== '0'
export const openPlayableRecording = ({ mateAudioId }: WaitingRecording) => navigate('/plapp-aicard/resouce/detail', { id: mateAudioId })

/** Shows why a recording still waits, and what the user can do. */
export function explainWaiting(info: WaitingRecording, { provider }: Partial<BadgeModel>, show: (notice: BadgeNotice) => void): void {
  if (hasPlayableRecording(info))
    show({ type: 'not-associated', onPositive: () => openPlayableRecording(info) })
  else if (info.syncAudio === 2)
    show({ type: 'connect-success' })
  else if (info.syncAudio === 1 && provider === 'dudu')
    show({ type: 'dudu-not-connected', onPositive: msgNoConnote })
  else if (info.syncAudio === 1)
    show({ type: 'not-synced', stays: true, onNegative: () => checkWifi(show) })
}

/** Tells the user whether the badge is online again after its restart. */
async function checkWifi(show: (notice: BadgeNotice) => void): Promise<void> {
  const reply = await managerWifiStatus()
  if (succeeded(reply))
    show({ type: reply.data?.onlineStatus === 1 ? 'connect-success' : 'connect-failed' })
}

/** The notice that explains why the recording of a visit has not arrived yet. */
export function explainSync(): BadgeNotice | undefined {
  const { isDuDu, cardActionType } = badgeKind(badgeState.badge)
  const isOnline = cardActionType === 'ble' ? badgeState.wifiConnect === 1 : badgeState.connection === 'wifi'
  if (!cardActionType)
    return
  if (isDuDu)
    return { type: isOnline ? 'dudu-connected' : 'dudu-not-connected' }
  return { type: isOnline ? 'connect-success' : 'not-synced' }
}
