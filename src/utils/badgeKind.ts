import type { BadgeModel } from '@/api/device'

/** What the app can do with a badge, by the badge's model. */
export function badgeKind({ provider, recordUploadPattern, deviceCategoryCode }: Partial<BadgeModel>) {
  const uploadsAtOnce = recordUploadPattern === 'SIMULTANEITY'
  const isSelfDeveloped = provider === 'ftr' && uploadsAtOnce
  const isML = provider === 'minglue' && uploadsAtOnce
  const isDuDu = provider === 'dudu'
  /** The wearer connects the badge to a network, over Bluetooth. */
  const isSetUpByWearer = provider === 'minglue' && deviceCategoryCode === 'DEVICE_GP_MINGLUE'
  const cardActionType = isSelfDeveloped
    ? 'wifiBle'
    : isML && isSetUpByWearer
      ? 'ble'
      : isDuDu && uploadsAtOnce ? 'wifi' : ''
  return {
    isSelfDeveloped,
    isML,
    isDuDu,
    isSetUpByWearer,
    /** Whether the app shows if the badge is online. */
    showsOnline: Boolean(provider) && provider !== 'rcrai' && !(recordUploadPattern === 'NOTHING' && (provider === 'ftr' || isSetUpByWearer)),
    /** How the app starts and ends a recording. "wifi": through the server, "ble": over Bluetooth, "wifiBle": through the server if the badge is online, else over Bluetooth. */
    cardActionType,
  }
}
