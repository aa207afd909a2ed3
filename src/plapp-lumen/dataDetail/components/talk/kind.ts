import type { salesTalk } from '@/api/analyticsDetail'
import { demandTalk, salesTalk as sales } from '@/api/analyticsDetail'
import { demandRate, huashuPriorityLatitudeList, visitRate } from '@/utils/labels/analytics'

/** A page on how much of a model's talk was carried out. */
export interface TalkKind {
  title: string
  modelCategory: number
  requests: typeof salesTalk
  /** Names of the overall rate. */
  rate: typeof visitRate
  /** Parts of the talk that the user can look at alone. */
  scopes?: { key: string, label: string }[]
}

export const saleAnalyse: TalkKind = {
  title: '销讲话术分析',
  modelCategory: 1,
  requests: sales,
  rate: visitRate,
  scopes: [...huashuPriorityLatitudeList].reverse(),
}

export const demandAnalyse: TalkKind = {
  title: '挖需话术分析',
  modelCategory: 2,
  requests: demandTalk,
  rate: demandRate,
}
