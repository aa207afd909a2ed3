import type { ReceptionEvent } from './states'
import type { WornBadge } from '@/api/visitManager'
import type { BadgeNotice } from '@/components/badge/badgeNotices'
import { computed, reactive, watch } from 'vue'
import { setBattery, setCardDeviceStatus } from '@/pl-base/utils/badgeStorage'
import { badgeKind } from '@/utils/badgeKind'
import { idle, nextReception } from './states'

/** How this phone reaches the badge, with the number that the app's storage keeps for it. */
const connectionCodes = { sought: -1, away: 0, wifi: 1, bluetooth: 2 }

const initialState = {
  badge: {} as Partial<WornBadge>,
  /** The server's failed answer when the app asked which badge the user wears. */
  error: undefined as unknown,
  connection: 'sought' as keyof typeof connectionCodes,
  battery: 0,
  /** 1: the badge says over Bluetooth that it is on a network. */
  wifiConnect: 0,
  reception: idle,
  isControllable: false,
  isControlKnown: false,
}

/** The user's badge and the reception that it records: one state, which pages show. */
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

/** How the badge is told to record: "wifi", "ble", "wifiBle" for both, or not at all. */
export const getControlMode = () => badgeKind(badgeState.badge).cardActionType

export const isBadgeConnected = () => badgeState.connection === 'wifi' || badgeState.connection === 'bluetooth'

/** Whether the server sees the badge on a network. While the app searches for the badge, the last answer counts. */
export const isOnline = computed<boolean>(before => badgeState.connection === 'sought' ? before ?? false : badgeState.connection === 'wifi')

/** Whether the recordings on the badge are on their way to the server: 2 yes, 1 no. Only the partner's badge tells this. */
export const syncAudio = computed(() => getControlMode() === 'ble' ? badgeState.wifiConnect ? 2 : 1 : undefined)

export const showNotice = (notice: BadgeNotice) => void (badgeState.notice = notice)

watch(() => badgeState.notice?.isStillValid?.() === false, isOver => isOver && (badgeState.notice = undefined))
watch(() => badgeState.connection, reach => setCardDeviceStatus(String(connectionCodes[reach])))
watch(() => badgeState.battery, setBattery)
