import type { ReceptionEvent } from './states'
import type { WornBadge } from '@/api/visitManager'
import type { BadgeNotice } from '@/components/badge/badgeNotices'
import { computed, reactive, watch } from 'vue'
import { setBattery, setCardDeviceStatus } from '@/pl-base/utils/badgeStorage'
import { badgeKind } from '@/utils/badgeKind'
import { idle, nextReception } from './states'

/** The states of the connection to the badge, each with the number that is stored for it. */
const connectionCodes = { sought: -1, away: 0, wifi: 1, bluetooth: 2 }

const initialState = {
  badge: {} as Partial<WornBadge>,
  /** The server's failed answer when the app asked which badge the user wears. */
  error: undefined as unknown,
  connection: 'sought' as keyof typeof connectionCodes,
  battery: 0,
  /** 1: the badge has reported over Bluetooth that it is connected to Wi-Fi. */
  wifiConnect: 0,
  reception: idle,
  isControllable: false,
  isControlKnown: false,
}

/** The user's badge and the reception that it records. All pages show this one state. */
export const badgeState = reactive({
  ...initialState,
  notice: undefined as BadgeNotice | undefined,
  /** The phone's Bluetooth cannot be used. The badge page shows how to change that each time it appears. */
  bluetoothOff: false,
  /** Bluetooth is on, but the user has not allowed the app to use it. */
  bluetoothRefused: false,
})

export const resetBadgeState = () => void Object.assign(badgeState, initialState, { notice: undefined })

export const updateReception = (event: ReceptionEvent) => void (badgeState.reception = nextReception(badgeState.reception, event))

/** How the app starts and ends the badge's recordings: "wifi", "ble", or "wifiBle" for both. Empty if it cannot. */
export const getControlMode = () => badgeKind(badgeState.badge).cardActionType

export const isBadgeConnected = () => badgeState.connection === 'wifi' || badgeState.connection === 'bluetooth'

/** Whether the badge is connected to the server. While the app searches for the badge, the last answer counts. Undefined before the first answer. */
export const isOnline = computed<boolean | undefined>(before => badgeState.connection === 'sought' ? before : badgeState.connection === 'wifi')

/** Whether the recordings on the badge are on their way to the server: 2 yes, 1 no. Only the partner's badge reports this. */
export const syncAudio = computed(() => getControlMode() === 'ble' ? badgeState.wifiConnect ? 2 : 1 : undefined)

export const showNotice = (notice: BadgeNotice) => void (badgeState.notice = notice)

watch(() => badgeState.notice?.isStillValid?.() === false, isOver => isOver && (badgeState.notice = undefined))
watch(() => badgeState.connection, reach => setCardDeviceStatus(String(connectionCodes[reach])))
watch(() => badgeState.battery, setBattery)
