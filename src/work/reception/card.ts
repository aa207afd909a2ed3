import type { Happening } from './states'
import type { WornBadge } from '@/api/visitManager'
import type { BadgeNotice } from '@/components/badge/badgeNotices'
import { computed, reactive, watch } from 'vue'
import { setBattery, setCardDeviceStatus } from '@/pl-base/utils/badgeStorage'
import { badgeKind } from '@/utils/badgeKind'
import { idle, next } from './states'

/** How this phone reaches the badge, with the number that the app's storage keeps for it. */
const reaches = { sought: -1, away: 0, wifi: 1, bluetooth: 2 }

const unknown = {
  badge: {} as Partial<WornBadge>,
  /** The server's failed answer when the app asked which badge the user wears. */
  error: undefined as unknown,
  reach: 'sought' as keyof typeof reaches,
  battery: 0,
  /** 1: the badge says over Bluetooth that it is on a network. */
  wifiConnect: 0,
  reception: idle,
  /** The badge can be controlled here. */
  inControl: false,
  /** False until `inControl` has been found out. */
  decided: false,
}

/** The user's badge and the reception that it records: one state, which pages show. */
export const card = reactive({
  ...unknown,
  notice: undefined as BadgeNotice | undefined,
  /** The phone's Bluetooth cannot be used. The badge page shows how to change that each time it appears. */
  bluetoothOff: false,
  /** Bluetooth is on, but the user has not allowed the app to use it. */
  bluetoothRefused: false,
})

export const forget = () => void Object.assign(card, unknown, { notice: undefined })

export const happen = (happening: Happening) => void (card.reception = next(card.reception, happening))

/** How the badge is told to record: "wifi", "ble", "wifiBle" for both, or not at all. */
export const way = () => badgeKind(card.badge).cardActionType

export const isReached = () => card.reach === 'wifi' || card.reach === 'bluetooth'

/** Whether the server sees the badge on a network. While the app searches for the badge, the last answer counts. */
export const isOnline = computed<boolean>(before => card.reach === 'sought' ? before ?? false : card.reach === 'wifi')

/** Whether the recordings on the badge are on their way to the server: 2 yes, 1 no. Only the partner's badge tells this. */
export const syncAudio = computed(() => way() === 'ble' ? card.wifiConnect ? 2 : 1 : undefined)

export const explain = (notice: BadgeNotice) => void (card.notice = notice)

watch(() => card.notice?.holds?.() === false, isOver => isOver && (card.notice = undefined))
watch(() => card.reach, reach => setCardDeviceStatus(String(reaches[reach])))
watch(() => card.battery, setBattery)
