import type { CardConfig } from '@/api/analytics'
import { get, set } from '@/kit/storage'
import { getEstateInfoSync } from './storage'

/** What the user has chosen on the analytics home page. Its detail pages start with the same choice. The customers' portrait can change it. */
export interface AnalyticsContext {
  /** The period: its kind, and the first and last moment. */
  ptabIndex: string
  pdate: string[]
  /** The group of cards. */
  tabIndex: string
  /** When this choice was stored. */
  time: number
}

/** Undefined if it was stored for another project. */
export function getLumenStorage(): Partial<AnalyticsContext> | undefined {
  const stored = get<Partial<AnalyticsContext> & { estateId?: string }>('lumen')
  return stored?.estateId === getEstateInfoSync().id ? stored : undefined
}
export const setLumenStorage = (context: Partial<AnalyticsContext>) => set('lumen', { ...context, estateId: getEstateInfoSync().id })

/** The settings of the card that was opened last, for the page behind it. */
export const getConfigStorage = () => get<CardConfig>('ConfigStorage')
export const setConfigStorage = (config: CardConfig) => set('ConfigStorage', config)
