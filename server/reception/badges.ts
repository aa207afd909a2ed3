import type { Badge, BadgeModel, BadgeNetworks } from '@/api/device'
import { demoBadges, demoNetworks } from '@/utils/demoBadges'

export interface BadgeFacts extends Badge {
  /** Who wears the badge. */
  userId: string
  personalConfig: string
}

const categories: Record<BadgeModel['provider'], Pick<Badge, 'deviceCategoryCode' | 'deviceCategoryName'>> = {
  ftr: { deviceCategoryCode: 'DEVICE_GP_FTR', deviceCategoryName: '智能录音工牌 F1' },
  minglue: { deviceCategoryCode: 'DEVICE_GP_MINGLUE', deviceCategoryName: '智能录音工牌 M2' },
  dudu: { deviceCategoryCode: 'DEVICE_GP_DUDU', deviceCategoryName: '智能录音工牌 D3' },
  rcrai: { deviceCategoryCode: 'DEVICE_GP_RCRAI', deviceCategoryName: '智能录音工牌 R4' },
}

const wifiText = (networks: typeof demoNetworks) => JSON.stringify({ wifiList: networks.map(({ name, password }) => ({ name, password })) })

export const badges: BadgeFacts[] = demoBadges.map(badge => ({
  ...badge,
  ...categories[badge.provider],
  personalConfig: wifiText(badge.userId === '101' ? demoNetworks.slice(-1) : []),
}))

/** The Wi-Fi networks for all badges of a project. */
export const projectConfig: BadgeNetworks['projectConfig'] = wifiText(demoNetworks.slice(0, 3))

export function badgeWornBy({ userId, estateId }: Pick<BadgeFacts, 'userId' | 'estateId'>): BadgeFacts | undefined {
  return badges.find(badge => badge.userId === userId && badge.estateId === estateId)
}
