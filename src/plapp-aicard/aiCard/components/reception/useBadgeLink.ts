import type { Stay } from './stay'
import type { WornBadge } from '@/api/visitManager'
import { reactive, watch } from 'vue'
import { succeeded } from '@/api/endpoint'
import { managerWifiStatus } from '@/api/visitManager'
import { isDone, useBadge } from '@/pl-base/badge'
import { setBattery, setCardDeviceStatus, setLastConnectWifiTime } from '@/pl-base/utils/storage'
import { badgeKind } from '@/utils/badgeKind'

/** Between two looks at a badge that is online, in ms. */
const PASS = 10000

/** How the badge can be reached: by the server while it is on Wi-Fi, else over this phone's Bluetooth. */
export function useBadgeLink({ here }: Stay, tellBluetoothOff: () => void) {
  const ble = useBadge()
  const state = reactive({
    badge: {} as Partial<WornBadge>,
    /** -1 not known yet, 0 out of reach, 1 online over Wi-Fi, 2 connected to this phone. */
    status: -1,
    battery: 0,
    /** 1: the badge says over Bluetooth that it is on a network. */
    wifiConnect: 0,
    /** While an order is under way, Bluetooth stays connected. */
    held: false,
  })
  let timer: ReturnType<typeof setTimeout>

  watch(() => state.status, status => setCardDeviceStatus(String(status)))
  watch(() => state.battery, setBattery)

  const way = () => badgeKind(state.badge).cardActionType

  /** One look at what the server knows. */
  async function readWifi(): Promise<void> {
    const { data } = await here(managerWifiStatus())
    if (data)
      Object.assign(state, { status: data.onlineStatus, battery: data.electricity })
  }

  /** Looks on as long as the badge is online; a look that fails ends nothing. */
  async function followWifi(): Promise<void> {
    const reply = await here(managerWifiStatus())
    clearTimeout(timer)
    if (succeeded(reply) && reply.data?.onlineStatus !== 1) {
      if (way() === 'wifiBle')
        await connectBlue()
      else
        state.status = 0
      return
    }
    timer = setTimeout(followWifi, PASS)
    if (!reply.data) {
      state.status = Math.max(state.status, 0)
      return
    }
    Object.assign(state, { status: 1, battery: reply.data.electricity })
    setLastConnectWifiTime(Date.now())
    if (way() === 'wifiBle' && !state.held)
      ble.closeBLE()
  }

  async function mayUseBluetooth(): Promise<boolean> {
    const { available } = await here(ble.getBluetoothAdapterState())
    if (!available)
      tellBluetoothOff()
    return available
  }

  async function connectBlue(): Promise<void> {
    const { sn, provider } = state.badge
    const connected = await mayUseBluetooth() && isDone(await here(ble.connect(sn!, provider)))
    state.status = connected ? 2 : 0
    if (!connected)
      return
    const wifi = await here(ble.getWifiStatus())
    state.wifiConnect = isDone(wifi) && wifi.data.connect ? 1 : 0
    const power = await here(ble.getDevicePower())
    if (isDone(power))
      state.battery = power.data
  }

  function leave(): void {
    clearTimeout(timer)
    ble.closeBLE()
    Object.assign(state, { status: -1, held: false, wifiConnect: 0 })
  }

  return { ble, state, way, readWifi, followWifi, mayUseBluetooth, connectBlue, leave, connect: () => way() === 'ble' ? connectBlue() : followWifi() }
}

export type BadgeLink = ReturnType<typeof useBadgeLink>
