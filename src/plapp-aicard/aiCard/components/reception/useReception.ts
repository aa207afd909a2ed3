import type { BadgeNotice } from '@/components/badge/badgeNotices'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { deviceProvide, msgNoConnote } from '@/api/visitManager'
import { isDone } from '@/pl-base/badge'
import { hasBadgeRight } from '@/pl-base/session/badgeRights'
import { hasConsultant } from '@/pl-base/session/roles'
import { openSetBlue } from '@/pl-base/utils/tools'
import { createStay } from './stay'
import { useBadgeLink } from './useBadgeLink'
import { useOrders } from './useOrders'
import { useRunningVisit } from './useRunningVisit'

/** The user's badge and the receptions that it records. Call `setUp` when the page shows and `leave` when it hides. */
export function useReception() {
  const stay = createStay()
  const { here } = stay
  const notice = shallowRef<BadgeNotice>()
  const bluetoothOff = ref(false)
  /** The badge can be controlled here. */
  const inControl = ref(false)
  /** Whether it can is known. */
  const decided = ref(false)
  const hasCard = ref(false)
  /** How many receptions have ended here: each leaves a recording. */
  const ended = ref(0)

  const link = useBadgeLink(stay, () => {
    if (!bluetoothOff.value)
      notice.value = { type: 'not-started', onPositive: openSetBlue }
  })
  const visit = useRunningVisit(stay)

  watch(() => link.state.status, (status) => {
    if (status === 0)
      visit.state.since = 0
  })

  /** Never covers the word that Bluetooth is off: that is the reason. */
  function explain(reason: BadgeNotice): void {
    if (notice.value?.type !== 'not-started')
      notice.value = reason
  }
  const explainNoLink = () => explain({ type: 'not-connected', onPositive: reconnect, onNegative: msgNoConnote })

  async function setUp(): Promise<void> {
    leave()
    link.state.battery = 0
    const { data: badge } = await here(deviceProvide())
    const { provider, recordUploadPattern } = badge ?? {}
    hasCard.value = Boolean(badge) && provider !== 'rcrai' && (recordUploadPattern !== 'NOTHING' || provider === 'dudu')
    link.state.badge = badge ?? {}
    const mayControl = hasConsultant() && hasBadgeRight('app:av:visit:start')
    if (!badge || !mayControl || !link.way()) {
      decided.value = true
      return mayControl && provider === 'rcrai' ? link.followWifi() : link.readWifi()
    }

    await visit.read()
    if (link.way() !== 'wifi')
      bluetoothOff.value = !(await here(link.ble.getBluetoothAdapterState())).available
    inControl.value = decided.value = true
    await link.connect()
    if (link.way() === 'ble') {
      const automatic = await here(link.ble.getAutoRecordStatus())
      if (isDone(automatic) && automatic.data === 0)
        inControl.value = false
    }
  }

  function leave(): void {
    stay.end()
    inControl.value = decided.value = false
    visit.leave()
    link.leave()
  }

  async function reconnect(): Promise<void> {
    notice.value = { type: 'connecting' }
    await link.connect()
    if (link.state.status === 0)
      return explainNoLink()
    await visit.read()
    notice.value = undefined
  }

  /** "重新连接": first the badge has to be restarted by hand. */
  function retry(): void {
    notice.value = link.way() === 'wifi'
      ? { type: 'dudu-not-connected', onPositive: msgNoConnote }
      : { type: link.way() === 'ble' ? 'restart-device-ble' : 'restart-device', stays: true, onNegative: reconnect }
  }

  const orders = useOrders({ stay, link, visit, inControl, explain, explainNoLink, leave, ended: () => ended.value++ })

  return reactive({ link: link.state, way: computed(link.way), visit: visit.state, visitDuration: visit.visitDuration, notice, bluetoothOff, inControl, decided, hasCard, ended, setUp, leave, explain, retry, ...orders })
}

export type Reception = ReturnType<typeof useReception>
