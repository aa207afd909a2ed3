import type { Happening } from './states'
import type { WornBadge } from '@/api/visitManager'
import type { BadgeNotice } from '@/components/badge/badgeNotices'
import { computed, reactive, watch } from 'vue'
import { setBattery, setCardDeviceStatus } from '@/pl-base/utils/badgeStorage'
import { badgeKind } from '@/utils/badgeKind'
import { idle, next } from './states'

/** How this phone reaches the badge, and the number under which others find that stored. */
const reaches = { sought: -1, away: 0, wifi: 1, bluetooth: 2 }

const unknown = {
  badge: {} as Partial<WornBadge>,
  /** Why it is not known which badge the user wears. */
  error: undefined as unknown,
  reach: 'sought' as keyof typeof reaches,
  battery: 0,
  /** 1: the badge says over Bluetooth that it is on a network. */
  wifiConnect: 0,
  reception: idle,
  /** The badge can be controlled here. */
  inControl: false,
  /** Whether it can is known. */
  decided: false,
}

/** The user's badge and the reception that it records: one state, which pages show. */
export const card = reactive({
  ...unknown,
  notice: undefined as BadgeNotice | undefined,
  /** Said once, before anything needs it. */
  bluetoothOff: false,
  /** It is on, but the app may not use it. */
  bluetoothRefused: false,
})

export const forget = () => void Object.assign(card, unknown, { notice: undefined })

export const happen = (happening: Happening) => void (card.reception = next(card.reception, happening))

/** How the badge is told to record: "wifi", "ble", "wifiBle" for both, or not at all. */
export const way = () => badgeKind(card.badge).cardActionType

export const isReached = () => card.reach === 'wifi' || card.reach === 'bluetooth'

/** On a network, as far as the server sees it; while it is sought, what was last known. */
export const isOnline = computed<boolean>(before => card.reach === 'sought' ? before ?? false : card.reach === 'wifi')

/** Only the partner's badge tells of itself whether its recordings are on their way: 2, or 1 when they are not. */
export const syncAudio = computed(() => way() === 'ble' ? card.wifiConnect ? 2 : 1 : undefined)

export const explain = (notice: BadgeNotice) => void (card.notice = notice)

watch(() => card.notice?.holds?.() === false, isOver => isOver && (card.notice = undefined))
watch(() => card.reach, reach => setCardDeviceStatus(String(reaches[reach])))
watch(() => card.battery, setBattery)
