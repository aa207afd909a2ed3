import type { BadgeNotice } from '../badgeNotices'
import type { Happening } from './states'
import type { WornBadge } from '@/api/visitManager'
import { computed, reactive, watch } from 'vue'
import { setBattery, setCardDeviceStatus } from '@/pl-base/utils/badgeStorage'
import { badgeKind } from '@/utils/badgeKind'
import { idle, next } from './states'

const unknown = {
  badge: {} as Partial<WornBadge>,
  /** -1 not known yet, 0 out of reach, 1 online over Wi-Fi, 2 connected to this phone. */
  reach: -1,
  battery: 0,
  /** 1: the badge says over Bluetooth that it is on a network. */
  wifiConnect: 0,
  reception: idle,
  /** The badge can be controlled here. */
  inControl: false,
  /** Whether it can is known. */
  decided: false,
  hasCard: false,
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

/** Only the partner's badge tells of itself whether its recordings are on their way: 2, or 1 when they are not. */
export const syncAudio = computed(() => way() === 'ble' ? card.wifiConnect ? 2 : 1 : undefined)

/** Never covers the word that Bluetooth is off: that is the reason. */
export function explain(notice: BadgeNotice): void {
  if (!['not-started', 'not-allowed'].includes(card.notice?.type ?? ''))
    card.notice = notice
}

// What failed has come about after all: an answer was lost.
watch(() => card.reception.phase, (phase) => {
  if (card.notice?.type === { 1: 'end-recording-failed', 2: 'recording-failed' }[phase as number])
    card.notice = undefined
})
watch(() => card.reach, reach => setCardDeviceStatus(String(reach)))
watch(() => card.battery, setBattery)
