import { get, set } from '@/kit/storage'

// The badge, as last reported. Also offered to the outside, with `storage.ts`: some of it has no caller in the app.

export const getCardDeviceStatus = () => get<string>('_PL_APP_CARD_DEVICE_STATUS') ?? '0'
export const setCardDeviceStatus = (status: string) => set('_PL_APP_CARD_DEVICE_STATUS', status)
export const getBattery = () => get<number>('_PL_APP_CARD_DEVICE_BATTERY') ?? 0
export const setBattery = (level: number) => set('_PL_APP_CARD_DEVICE_BATTERY', level)
/** When the badge was last known to be on a Wi-Fi network, in ms. */
export const getLastConnectWifiTime = () => get<number>('_AI_CARD_LAST_CONNECT_WIFI_TIME') ?? 0
export const setLastConnectWifiTime = (time: number) => set('_AI_CARD_LAST_CONNECT_WIFI_TIME', time)
